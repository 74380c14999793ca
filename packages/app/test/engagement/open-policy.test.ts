/*
 * With location stubbed as a local address, checks that findPolicy keeps a full https address,
 * while a bare path, plain http, a script or a host without a scheme end at that origin's own
 * /policy page in English.
 */
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { findPolicy } from "../../src/engagement/open-policy.ts";

beforeAll(() => {
  vi.stubGlobal("location", new URL("http://127.0.0.1:4865/"));
});
afterAll(() => vi.unstubAllGlobals());

test.each([
  ["", "http://127.0.0.1:4865/policy?language=en"],
  ["/policy", "http://127.0.0.1:4865/policy?language=en"],
  ["https://example.com/privacy", "https://example.com/privacy"],
  ["http://example.com/privacy", "http://127.0.0.1:4865/policy?language=en"],
  ["javascript:alert(1)", "http://127.0.0.1:4865/policy?language=en"],
  ["//example.com", "http://127.0.0.1:4865/policy?language=en"],
])("the configured privacy page %j leads to %s", (configured, opened) => {
  expect(findPolicy(configured).href).toBe(opened);
});
