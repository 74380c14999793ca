/**
 * Gives what stands at a place of a configuration, or the default where nothing does. Fails when that
 * is of another type.
 */
export type Field<T> = (json: unknown, place: string) => T;

/** What a field gives. */
export type Value<F> = F extends Field<infer T> ? T : never;

type ObjectOf<Fields> = { readonly [Name in keyof Fields]: Value<Fields[Name]> };

export function bool(fallback: boolean): Field<boolean> {
  return (json, place) => expect(json ?? fallback, "boolean", place);
}

export function text(fallback: string): Field<string> {
  return (json, place) => expect(json ?? fallback, "string", place);
}

export function real(fallback: number): Field<number> {
  return (json, place) => expect(json ?? fallback, "number", place);
}

export function integer(fallback: number): Field<number> {
  return (json, place) => Math.trunc(real(fallback)(json, place));
}

/** A field that has no default. */
export function optional<T>(field: Field<T>): Field<T | undefined> {
  return (json, place) => (json === null || json === undefined ? undefined : field(json, place));
}

export const optionalText = optional(text(""));

export const requiredText: Field<string> = (json, place) => expect(json, "string", place);

/** An object with these fields. Others in it are ignored. */
export function record<Fields extends Record<string, Field<unknown>>>(
  fields: Fields,
  keyOf = (name: string) => name,
): Field<ObjectOf<Fields>> {
  return (json, place) => {
    const values = expectObject(json ?? {}, place);
    const entries = Object.entries(fields).map(([name, field]) => {
      const key = keyOf(name);
      return [name, field(values[key], `${place}.${key}`)];
    });
    return Object.fromEntries(entries) as ObjectOf<Fields>;
  };
}

/** The same where the keys are written like "show_language". */
export function snakeRecord<Fields extends Record<string, Field<unknown>>>(fields: Fields) {
  return record(fields, (name) => name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`));
}

export function expectObject(json: unknown, place: string): Record<string, unknown> {
  if (json instanceof Object && !Array.isArray(json)) return json as Record<string, unknown>;
  throw new Error(`${place} is no object`);
}

interface Types {
  boolean: boolean;
  string: string;
  number: number;
}

function expect<Type extends keyof Types>(json: unknown, type: Type, place: string): Types[Type] {
  if (typeof json === type) return json as Types[Type];
  throw new Error(`${place} is no ${type}`);
}
