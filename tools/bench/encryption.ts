/*
 * Times our AES in both directions and RC4 over 8 MB, and the opening of a file with a password.
 * Buffers, keys and encrypted input are made while a contest is prepared, and the measured
 * closures reuse them. The rival is a cipher library for the first kind and PDFium for the last.
 */
import { cbc } from "@noble/ciphers/aes.js";
import { PdfDocument } from "../../packages/engine/src/document/pdf-document.ts";
import { aesDecrypt, aesEncrypt } from "../../packages/engine/src/security/aes-padding.ts";
import { rc4 } from "../../packages/engine/src/security/rc4.ts";
import { runQpdf } from "../testing/qpdf.ts";
import { RenderedFile } from "../testing/renderer.ts";
import type { Benchmark, Contest } from "./compare.ts";

const rival = "@noble/ciphers";
const megabytes = 8;
/**
 * Storing keeps the low 8 bits: index 9 gives 279, stored as 23.
 */
const makeData = () => new Uint8Array(megabytes << 20).map((_, i) => i * 31);
const makeKey = (bits: number) => new Uint8Array(bits / 8).fill(7);

export const encryption: Benchmark[] = [
  ...[128, 256].flatMap((bits) => [
    { name: `encrypt ${megabytes} MB with AES-${bits}`, prepare: () => encrypting(bits) },
    { name: `decrypt ${megabytes} MB with AES-${bits}`, prepare: () => decrypting(bits) },
  ]),
  { name: `encrypt or decrypt ${megabytes} MB with RC4`, prepare: applyingRc4 },
  { name: "open a file with AES-256, revision 6", prepare: opening },
];

function encrypting(bits: number): Contest {
  const data = makeData();
  const key = makeKey(bits);
  return {
    rival,
    ours: () => aesEncrypt(data, key),
    theirs: () => cbc(key, new Uint8Array(16)).encrypt(data),
  };
}

function decrypting(bits: number): Contest {
  const key = makeKey(bits);
  // Our own output serves both sides. The rival takes its first 16 bytes as the initialization
  // vector and the rest as ciphertext, so it depends on aesEncrypt keeping that layout.
  const encrypted = aesEncrypt(makeData(), key);
  return {
    rival,
    ours: () => aesDecrypt(encrypted, key),
    theirs: () => cbc(key, encrypted.subarray(0, 16)).decrypt(encrypted.subarray(16)),
  };
}

/** Nobody else offers RC4 any more; AES-128 takes its place. */
function applyingRc4(): Contest {
  const data = makeData();
  const key = makeKey(128);
  // The later properties replace those of the spread, so only theirs stays from the AES contest.
  return { ...encrypting(128), rival: `AES of ${rival}`, ours: () => rc4(data, key) };
}

function opening(): Contest {
  const file = runQpdf(new PdfDocument().saveSync(), ["--encrypt", "user", "owner", "256", "--"]);
  return {
    rival: "PDFium",
    ours: () => new PdfDocument({ inputBytes: file, password: "user" }),
    theirs: () => new RenderedFile(file, "user").close(),
  };
}
