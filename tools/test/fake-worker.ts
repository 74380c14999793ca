// Stands in for a corpus worker: what it does with a file is the file's name.
const hoard: Uint8Array[] = [];

process.on("message", (file: string) => {
  process.send!({ step: "opening" });
  if (file === "hang") for (;;);
  if (file === "die") process.kill(process.pid, "SIGSEGV");
  if (file === "throw") throw new RangeError("Out of range");
  if (file === "mumble") process.send!(undefined);
  if (file === "hoard") for (;;) hoard.push(new Uint8Array(1 << 20).fill(1));
  process.send!({ answer: file });
});
