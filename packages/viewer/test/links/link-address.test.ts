/*
 * Checks that link texts without a scheme become https or mailto addresses, and that other schemes
 * and plain words give undefined.
 */
import { expect, test } from "vitest";
import { toAddress } from "../../src/links/link-address.ts";

// The port in `example.com:8080` must not make `example.com` pass for a scheme.
test.each([
  ["https://example.com/a?b", "https://example.com/a?b"],
  ["HTTP://example.com", "http://example.com/"],
  [" www.example.com/mailto/a@b ", "https://www.example.com/mailto/a@b"],
  ["example.com:8080", "https://example.com:8080/"],
  ["me@example.com", "mailto:me@example.com"],
  ["mailto:me@example.com?subject=Hello", "mailto:me@example.com?subject=Hello"],
  ["", undefined],
  ["javascript:alert(1)", undefined],
  ["file:///etc/passwd", undefined],
  ["not an address", undefined],
  [`${"a".repeat(100_000)}@`, `mailto:${"a".repeat(100_000)}@`],
])("takes %j for %j", (text, address) => {
  expect(toAddress(text)).toBe(address);
});
