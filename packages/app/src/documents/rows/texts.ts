const units = ["bytes", "KB", "MB", "GB"];

/** A size such as "3 MB", in whole units. No line ends within it. */
export function convertByte(bytes: number): string {
  let size = bytes;
  let unit = 0;
  while (size >= 1024 && unit < units.length - 1) {
    size = Math.floor(size / 1024);
    unit += 1;
  }
  return `${size}\u00a0${units[unit]}`;
}

const dateFormat = new Intl.DateTimeFormat("en-GB", {
  day: "2-digit",
  month: "2-digit",
  year: "numeric",
});

/** A day such as "03/12/2024", from milliseconds since the epoch. */
export function convertDate(time: number): string {
  return dateFormat.format(time);
}

/** A day and a size such as "03/12/2024 | 3 MB". In two lines the bar stands with the size. */
export function convertDetails(time: number, bytes: number): string {
  return `${convertDate(time)} |\u2060\u00a0${convertByte(bytes)}`;
}

/** A time such as "14:05 • 03/12/2024". */
export function convertDateTime(time: number): string {
  const date = new Date(time);
  const hours = String(date.getHours()).padStart(2, "0");
  const minutes = String(date.getMinutes()).padStart(2, "0");
  return `${hours}:${minutes} • ${convertDate(time)}`;
}
