// Each of LibreOffice's threads begins with this. One of them opens the documents and writes the PDFs.
import { createRequire } from "node:module";
import { join } from "node:path";
import { prepareSheets } from "./sheets/prepare-sheets.mjs";
import { create, Module } from "./uno.mjs";

/** The PDF that LibreOffice has looked for last. */
let latest = "";

// It does so just before it writes one: the document is open then, and can be changed. Only this thread
// can do that. The one that serves the files hears of it, too, but has no part in LibreOffice's objects.
WebAssembly.Instance = class extends WebAssembly.Instance {
  /**
   * @param {WebAssembly.Module} module
   * @param {any} imports
   */
  constructor(module, imports) {
    const { __syscall_faccessat: access } = imports.env;
    imports.env.__syscall_faccessat = (/** @type {unknown[]} */ ...options) => {
      const path = Module.UTF8ToString(options[1]);
      if (/^\/out\/\d+\.pdf$/.test(path) && path !== latest) {
        latest = path;
        prepare();
      }
      return access(...options);
    };
    super(module, imports);
  }
};

function prepare() {
  try {
    const documents = create("frame$Desktop$$create").getComponents().createEnumeration();
    prepareSheets(documents.nextElement().get());
  } catch (error) {
    Module.printErr(`${error}`);
  }
}

Object.assign(globalThis, { Module });
createRequire(import.meta.url)(join(process.cwd(), "soffice.cjs"));
