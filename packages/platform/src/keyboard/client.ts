/** The phone's keyboard, which covers a part of the window. */
export const keyboard = {
  /** How much it covers, in CSS pixels from the window's lower edge. */
  getHeight(): number {
    if (!visualViewport) return 0;
    const { height, scale } = visualViewport;
    return Math.max(0, Math.round(innerHeight - height * scale));
  },

  /** Tells when it comes and goes, until the returned function is called. */
  subscribe(listener: () => void): () => void {
    visualViewport?.addEventListener("resize", listener);
    return () => visualViewport?.removeEventListener("resize", listener);
  },
};
