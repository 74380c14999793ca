/**
 * Exports nothing, and is a module only through this empty list.
 */
export {};
