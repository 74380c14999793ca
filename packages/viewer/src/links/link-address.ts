/**
 * The address that a link means: a web page or somebody to write to. Files leave out how it begins.
 * Anything else a file may hold isn't followed.
 */
export function toAddress(text: string): string | undefined {
  const address = text.trim();
  const isWhole = /^(https?|mailto):/i.test(address);
  if (address === "" || (!isWhole && /^[a-z][a-z\d+.-]*:\/\//i.test(address))) return undefined;
  const start = address.includes("@") && !address.includes("/") ? "mailto:" : "https://";
  const whole = isWhole ? address : start + address;
  return URL.canParse(whole) ? new URL(whole).href : undefined;
}
