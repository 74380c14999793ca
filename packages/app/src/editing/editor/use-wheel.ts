import { type RefCallback, useCallback, useEffectEvent, useRef } from "react";

/** How long a wheel rests before what it did counts as done, in milliseconds. */
const rest = 400;

/**
 * Has a mouse's wheel turn something on the pages, which it would scroll otherwise. `onRest` hears
 * when that is done: the wheel rests, or people go on with a click or a key, which may undo or save it.
 */
export function useWheel<Type extends HTMLElement>(
  onTurn: ((distance: number) => void) | undefined,
  onRest: () => void,
): RefCallback<Type> {
  const stopWaiting = useRef<() => void>(undefined);
  const turn = useEffectEvent((event: WheelEvent) => {
    if (!onTurn || event.ctrlKey) return;
    event.preventDefault();
    event.stopPropagation();
    onTurn(event.deltaY);
    stopWaiting.current?.();
    const finish = () => {
      stopWaiting.current?.();
      onRest();
    };
    const timer = setTimeout(finish, rest);
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    for (const type of ["click", "keydown"]) addEventListener(type, finish, options);
    stopWaiting.current = () => {
      clearTimeout(timer);
      listening.abort();
    };
  });
  return useCallback((element: Type) => {
    const listener = (event: WheelEvent) => turn(event);
    element.addEventListener("wheel", listener, { passive: false });
    return () => element.removeEventListener("wheel", listener);
  }, []);
}
