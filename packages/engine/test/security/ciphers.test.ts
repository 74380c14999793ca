import { createCipheriv, createDecipheriv } from "node:crypto";
import { describe, expect, test } from "vitest";
import { AesEngine } from "../../src/security/aes-engine.ts";
import { aesDecrypt, aesEncrypt } from "../../src/security/aes-padding.ts";
import { rc4 } from "../../src/security/rc4.ts";

const sample = (length: number) => Uint8Array.from({ length }, (_, i) => i * 91 + (i >> 3));
const hex = (data: Uint8Array) => Buffer.from(data).toString("hex");

describe("AES", () => {
  test.each([128, 192, 256])("chains blocks as the platform's AES-%i does", (bits) => {
    const key = sample(bits / 8);
    const iv = sample(16).reverse();
    const plain = sample(160);
    const cipher = createCipheriv(`aes-${bits}-cbc`, key, iv).setAutoPadding(false);
    const expected = new Uint8Array(Buffer.concat([cipher.update(plain), cipher.final()]));

    const encrypted = new Uint8Array(160);
    const encryption = new AesEngine(true, key, iv);
    encryption.process(plain.subarray(0, 64), encrypted);
    encryption.process(plain.subarray(64), encrypted.subarray(64));
    expect(encrypted).toEqual(expected);

    new AesEngine(false, key, iv).process(encrypted, encrypted);
    expect(encrypted).toEqual(plain);
  });

  test("refuses keys, vectors and data of the wrong length", () => {
    expect(() => new AesEngine(true, sample(17))).toThrow("Key length not 128/192/256 bits.");
    expect(() => new AesEngine(true, sample(16), sample(15))).toThrow("Invalid size in block");
    const engine = new AesEngine(true, sample(16));
    expect(() => engine.process(sample(20), sample(20))).toThrow("Not multiple of block: 20");
  });

  test.each([0, 5, 15, 16, 17, 1000])("pads %i bytes so that others can read them", (length) => {
    const key = sample(32);
    const encrypted = aesEncrypt(sample(length), key);
    const decipher = createDecipheriv("aes-256-cbc", key, encrypted.subarray(0, 16));
    const decrypted = Buffer.concat([decipher.update(encrypted.subarray(16)), decipher.final()]);
    expect(new Uint8Array(decrypted)).toEqual(sample(length));
    expect(aesDecrypt(encrypted, key)).toEqual(sample(length));
  });

  test("never encrypts the same data to the same bytes", () => {
    expect(aesEncrypt(sample(32), sample(16))).not.toEqual(aesEncrypt(sample(32), sample(16)));
  });

  test("gives what can be had of damaged data", () => {
    const key = sample(16);
    const encrypted = aesEncrypt(sample(40), key);
    expect(aesDecrypt(encrypted.subarray(0, 16 + 33), key)).toEqual(sample(32));
    expect(aesDecrypt(encrypted.subarray(0, 16 + 32), key)).toEqual(sample(32));
    expect(aesDecrypt(encrypted.subarray(0, 16), key)).toEqual(encrypted.subarray(0, 16));
  });
});

test.each([
  ["Key", "Plaintext", "bbf316e8d940af0ad3"],
  ["Wiki", "pedia", "1021bf0420"],
  ["Secret", "Attack at dawn", "45a01f645fc35b383552544b9bf5"],
])("RC4 with the key %s", (key, text, expected) => {
  const encrypted = rc4(Buffer.from(text), Buffer.from(key));
  expect(hex(encrypted)).toBe(expected);
  expect(Buffer.from(rc4(encrypted, Buffer.from(key))).toString()).toBe(text);
});
