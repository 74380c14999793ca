/** Not all browsers have this, and most refuse it to a page in a tab. */
type Lockable = ScreenOrientation & { lock?(orientation: string): Promise<void> };

export const orientation = {
  /** Turns the phone's screen on its side, where the browser can, until the returned function is called. */
  turnToLandscape(): () => void {
    const screen: Lockable | undefined = globalThis.screen.orientation;
    const turned = screen?.lock?.("landscape-primary").then(
      () => true,
      () => false,
    );
    return async () => {
      if (await turned) screen?.unlock();
    };
  },
};
