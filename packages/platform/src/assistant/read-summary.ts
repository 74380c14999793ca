import { unwrap } from "./unwrap.ts";

/** A field's name at the start of a line, however it is decorated. */
const heading = /^[\s#*_]*(title|type|summary|key points|conclusion)[\s*_]*(?::[\s*_]*|$)/im;
const bullet = /^\s*([-*•]|\d+[.)])\s+/;

/**
 * Takes a model's summary apart, by the names of the record's fields. One without the form that was
 * asked for is taken as it is.
 */
export function readSummary(answer: string): Record<string, string> {
  const found = new Map<string, string[]>();
  let current: string[] = [];
  for (const line of unwrap(answer, heading).split("\n")) {
    const [start = "", name = ""] = heading.exec(line) ?? [];
    const field = name.toLowerCase().replace(" ", "_");
    if (field && !found.has(field)) {
      current = [line.slice(start.length)];
      found.set(field, current);
    } else current.push(line);
  }
  if (!found.has("summary")) return { summary: answer };
  const points = found.get("key_points")?.map((line) => line.replace(bullet, ""));
  if (points) found.set("key_points", points);
  return Object.fromEntries(
    [...found].map(([field, lines]) => [field, lines.join("\n").replaceAll("**", "").trim()]),
  );
}
