// ISO 32000-2, 7.9.4: dates.

const two = (value: number) => String(value).padStart(2, "0");

/** A date as PDF writes it, in local time with its offset from UTC. */
export function formatPdfDate(date: Date): string {
  const offset = -date.getTimezoneOffset();
  const size = Math.abs(offset);
  return [
    "D:",
    String(date.getFullYear()).padStart(4, "0"),
    two(date.getMonth() + 1),
    two(date.getDate()),
    two(date.getHours()),
    two(date.getMinutes()),
    two(date.getSeconds()),
    offset < 0 ? "-" : "+",
    `${two(Math.trunc(size / 60))}'${two(size % 60)}'`,
  ].join("");
}

/** The wall-clock time a date text names; the present time when it names none. */
export function parsePdfDate(text: string): Date {
  // Some old writers counted years from 1900: 19100 is 2000.
  const digits = text.replace(/^[:-D()-]+/, "").replace(/^191(?=\d{2}(\d{2}){2,}$|\d{11})/, "20");
  const match = /^(\d{4})(\d{2})?(\d{2})?(\d{2})?(\d{2})?(\d{2})?/.exec(digits);
  if (!match) return new Date();
  const [year, month = 1, day = 1, hours = 0, minutes = 0, seconds = 0] = match
    .slice(1)
    .map((part) => (part === undefined ? undefined : Number(part)));
  return new Date(year!, Math.max(month, 1) - 1, Math.max(day, 1), hours, minutes, seconds);
}
