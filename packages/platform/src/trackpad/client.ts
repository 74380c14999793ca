/** How Safari tells of two fingers. The scale is how far apart they are, beginning with 1. */
type GestureEvent = MouseEvent & { readonly scale: number };

export const trackpad = {
  /**
   * Has Safari tell of a pinch on a trackpad as other browsers do, by a wheel with Ctrl: what follows that
   * zooms, and elsewhere the window does. Phones send these events as well, for fingers that the page
   * follows itself.
   */
  followPinches(): void {
    let touches = 0;
    let lastScale = 1;
    const count = (event: TouchEvent) => {
      touches = event.touches.length;
    };
    const tell = (event: Event) => {
      if (touches > 0) return;
      const { type, target, clientX, clientY, scale } = event as GestureEvent;
      if (type === "gesturestart") lastScale = scale;
      const deltaY = 100 * Math.log(lastScale / scale);
      lastScale = scale;
      const place = { clientX, clientY, bubbles: true, cancelable: true };
      const wheel = new WheelEvent("wheel", { ctrlKey: true, deltaY, ...place });
      if (!target!.dispatchEvent(wheel)) event.preventDefault();
    };
    for (const type of ["touchstart", "touchend", "touchcancel"] as const) {
      addEventListener(type, count, { capture: true, passive: true });
    }
    for (const type of ["gesturestart", "gesturechange"]) {
      addEventListener(type, tell, { passive: false });
    }
  },

  /** Whether a pinch is for the window: a part of that is seen enlarged, and nothing else would undo it. */
  isForWindow({ ctrlKey }: WheelEvent): boolean {
    return ctrlKey && visualViewport!.scale > 1;
  },
};
