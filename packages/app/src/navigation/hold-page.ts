/**
 * Has the browser ask before it closes the page or loads it anew, until the returned function is
 * called.
 */
export function holdPage(): () => void {
  const ask = (event: Event) => event.preventDefault();
  addEventListener("beforeunload", ask);
  return () => removeEventListener("beforeunload", ask);
}
