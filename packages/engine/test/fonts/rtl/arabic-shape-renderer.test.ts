/*
 * Checks that the renderer replaces Arabic letters by the forms that suit their neighbours, keeps
 * them in reading order and passes other characters through.
 */
import { expect, test } from "vitest";
import { ArabicShapeRenderer } from "../../../src/fonts/rtl/arabic-shape-renderer.ts";

const renderer = new ArabicShapeRenderer();

// In the first row the three letters become a first, a middle and a last form. Lam and alef merge
// into one form, so "سلام" gives three characters for four.
test.each([
  ["بيت", "\ufe91\ufef4\ufe96"],
  ["ب", "\ufe8f"],
  ["ء", "\ufe80"],
  ["دار", "\ufea9\ufe8d\ufead"],
  ["الله", "\ufe8d\ufedf\ufee0\ufeea"],
  // Lam and alef
  ["سلام", "\ufeb3\ufefc\ufee1"],
  ["لأ", "\ufef7"],
  ["لآ", "\ufef5"],
  ["\u0644\u0627\u0654", "\ufef7"],
  ["\u0644\u0627\u0655", "\ufef9"],
  ["\u0644\u064e\u0627", "\ufedf\u064e\ufe8e"],
  ["\u0644\u0651\u0627", "\ufefb\u0651"],
  // Marks
  ["\u0628\u064e\u064f", "\ufe8f\u064f"],
  ["\u0628\u0651\u0651", "\ufe8f\u0651\u0651"],
  ["\u0628\u0653", "\ufe8f"],
  ["\u064e\u0628", "\u064e\ufe8f"],
  // Letters that join in their own way, and what breaks a join
  ["\u0628\u0640\u0628", "\ufe91\u0640\ufe90"],
  ["\u0628\u0649\u0628", "\ufe91\ufbe9\ufe90"],
  ["\u0628\u06ba\u0628", "\ufe91\ufb9f\ufe8f"],
  ["\u0628\u0661\u0628", "\ufe8f\u0661\ufe8f"],
  ["\u0628\u06a1\u0628", "\ufe8f\u06a1\ufe8f"],
  ["\u06281\u0628", "\ufe8f1\ufe8f"],
  ["a \u0628", "a \ufe8f"],
])("shapes %j", (letters, forms) => {
  expect(renderer.shape(letters)).toBe(forms);
});
