// Plays LibreOffice: takes its list of documents, and does with each one what that says. One that says
// nothing known is its own PDF.
const { arguments: options, preRun, printErr } = globalThis.Module;
const files = new Map();
const FS = {
  mkdir() {},
  writeFile: (path, data) => files.set(path, data),
  readFile: (path) => files.get(path),
  unlink: (path) => files.delete(path),
  analyzePath: (path) => ({ exists: files.has(path) }),
  lookupPath() {},
};
globalThis.Module.FS = FS;
for (const prepare of preRun) prepare();
for (const path of options.slice(options.indexOf("/out") + 1)) {
  FS.lookupPath(path);
  const document = files.get(path);
  if (!document) continue;
  const text = document.toString("latin1", 0, 10);
  if (text === "crash") process.exit(1);
  while (text === "hang");
  if (text === "refuse") printErr("source file could not be loaded");
  else if (text === "locked") printErr("com.sun.star.task.DocumentMSPasswordRequest2");
  else files.set(path.replace(/^\/in(.*)\..*/, "/out$1.pdf"), document);
}
