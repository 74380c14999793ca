import { type RefCallback, useCallback, useEffectEvent, useRef } from "react";

/** How long a wheel rests before what it did counts as done, in milliseconds. */
const rest = 400;

/** Has a mouse's wheel turn something on the pages, which it would scroll otherwise. */
export function useWheel<Type extends HTMLElement>(
  onTurn: ((distance: number) => void) | undefined,
  onRest: () => void,
): RefCallback<Type> {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const turn = useEffectEvent((event: WheelEvent) => {
    if (!onTurn || event.ctrlKey) return;
    event.preventDefault();
    event.stopPropagation();
    onTurn(event.deltaY);
    clearTimeout(timer.current);
    timer.current = setTimeout(onRest, rest);
  });
  return useCallback((element: Type) => {
    const listener = (event: WheelEvent) => turn(event);
    element.addEventListener("wheel", listener, { passive: false });
    return () => element.removeEventListener("wheel", listener);
  }, []);
}
