import { type RefCallback, useCallback, useEffectEvent, useRef } from "react";

/** How long a wheel rests before what it did counts as done, in milliseconds. */
const rest = 400;

/**
 * Has a mouse's wheel turn something on the pages, which it would scroll otherwise. `onRest` hears when
 * that is done: the wheel has rested, or people go on to what may undo, delete or save it.
 */
export function useWheel<Type extends HTMLElement>(
  onTurn: ((distance: number) => void) | undefined,
  onRest: () => void,
): RefCallback<Type> {
  const waiting = useRef<AbortController>(undefined);
  const turn = useEffectEvent((event: WheelEvent) => {
    if (!onTurn || event.ctrlKey) return;
    event.preventDefault();
    event.stopPropagation();
    onTurn(event.deltaY);
    waiting.current?.abort();
    const turned = new AbortController();
    const { signal } = turned;
    waiting.current = turned;
    const finish = () => {
      if (signal.aborted) return;
      turned.abort();
      onRest();
    };
    setTimeout(finish, rest);
    for (const type of ["pointerdown", "keydown"]) {
      addEventListener(type, finish, { capture: true, signal });
    }
  });
  return useCallback((element: Type) => {
    const listener = (event: WheelEvent) => turn(event);
    element.addEventListener("wheel", listener, { passive: false });
    return () => element.removeEventListener("wheel", listener);
  }, []);
}
