// LibreOffice's objects, as its bindings for JavaScript have them.

/** What LibreOffice begins with in this thread, and where it puts its bindings. @type {any} */
export const Module = {};

/**
 * Calls the constructor of one of LibreOffice's services.
 * @param {string} name
 * @param {any[]} options
 */
export function create(name, ...options) {
  const context = Module.getUnoComponentContext();
  return Module[`uno_Function_com$sun$star$${name}`](context, ...options);
}

/**
 * An object by one of its interfaces, if it has that.
 * @param {string} name
 * @param {any} object
 */
export function as(name, object) {
  return Module[`uno_Type_com$sun$star$${name}`].query(object);
}

/**
 * @param {any} object
 * @param {string} name
 */
export function get(object, name) {
  return as("beans$XPropertySet", object).getPropertyValue(name).get();
}

/**
 * @param {any} object
 * @param {Record<string, any>} values
 */
export function set(object, values) {
  const properties = as("beans$XPropertySet", object);
  for (const [name, value] of Object.entries(values)) {
    properties.setPropertyValue(name, toAny(value));
  }
}

/**
 * @param {any} container
 * @returns {number}
 */
export function count(container) {
  return as("container$XIndexAccess", container).getCount();
}

/**
 * @param {any} container
 * @returns {any[]}
 */
export function toArray(container) {
  const items = as("container$XIndexAccess", container);
  return Array.from({ length: items.getCount() }, (_, index) => items.getByIndex(index).get());
}

/** @param {any} properties */
export function toObject(properties) {
  const items = Array.from({ length: properties.size() }, (_, index) => properties.get(index));
  return Object.fromEntries(items.map(({ Name, Value }) => [Name, Value.get()]));
}

/**
 * @param {string} type
 * @param {any[]} items
 */
export function toSequence(type, items) {
  return new Module[`uno_Sequence_com$sun$star$${type}`](items);
}

/** @param {any} value */
export function toAny(value) {
  const { uno_Any: Any, uno_Type: Type } = Module;
  if (value instanceof Any) return value;
  if (typeof value === "boolean") return new Any(Type.Boolean(), value);
  if (typeof value === "number") return new Any(Type.Long(), value);
  if (typeof value === "string") return new Any(Type.String(), value);
  return new Any(Type.Interface("com.sun.star.uno.XInterface"), value);
}

/** @param {number} value */
export function toShort(value) {
  return new Module.uno_Any(Module.uno_Type.Short(), value);
}
