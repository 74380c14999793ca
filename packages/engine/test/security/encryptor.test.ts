import { describe, expect, test } from "vitest";
import { latin1Bytes } from "../../src/bytes.ts";
import { PdfDictionary, PdfString } from "../../src/primitives/index.ts";
import { PdfEncryptor } from "../../src/security/pdf-encryptor.ts";
import type { PdfPermissionsFlags } from "../../src/security/pdf-permissions.ts";
import { PdfSecurityHelper } from "../../src/security/pdf-security.ts";

interface Entries {
  V: number;
  R: number;
  Length?: number;
  P?: number;
  method?: string;
  /** The crypt filter's own, in bytes. */
  keyLength?: number;
}

/** An encryption dictionary with values that no password fits. */
function dictionaryOf({ method, keyLength, ...numbers }: Entries): PdfDictionary {
  const dictionary = new PdfDictionary();
  dictionary.setName("Filter", "Standard");
  for (const [key, value] of Object.entries(numbers)) dictionary.setNumber(key, value);
  for (const key of ["O", "U", "OE", "UE", "Perms"]) {
    dictionary.addItems(key, PdfString.fromBytes(new Uint8Array(48)));
  }
  if (method) {
    const filter = new PdfDictionary();
    filter.setName("CFM", method);
    if (keyLength) filter.setNumber("Length", keyLength);
    const filters = new PdfDictionary();
    filters.addItems("StdCF", filter);
    dictionary.addItems("CF", filters);
    dictionary.setName("StmF", "StdCF");
    dictionary.setName("StrF", "StdCF");
  }
  return dictionary;
}

function read(dictionary: PdfDictionary): PdfEncryptor {
  const encryptor = new PdfEncryptor();
  encryptor.readFromDictionary(dictionary);
  return encryptor;
}

const numbersOf = (dictionary: PdfDictionary) =>
  ["V", "R", "Length"].map((key) => dictionary.getNumber(key));

/** Saves an encryptor and opens what it wrote with the given password. */
function reopen(encryptor: PdfEncryptor, password: string): PdfEncryptor | undefined {
  const opened = read(encryptor.saveToDictionary(new PdfDictionary()));
  const id = encryptor.fileID.at(0) as PdfString;
  return opened.checkPassword(password, id, true) ? opened : undefined;
}

const rc4x40: Entries = { V: 1, R: 2 };
const rc4x56: Entries = { V: 2, R: 3, Length: 56 };
const rc4x128: Entries = { V: 2, R: 3, Length: 128 };
const rc4Filter: Entries = { V: 4, R: 4, method: "V2" };
const aes128: Entries = { V: 4, R: 4, method: "AESV2" };
const aes256: Entries = { V: 5, R: 5, method: "AESV3" };
const revision6: Entries = { V: 5, R: 6, method: "AESV3" };

describe("the encryption dictionary", () => {
  test.each([
    [rc4x40, [1, 2, 40]],
    [{ V: 2, R: 3 }, [2, 3, 40]],
    [rc4x56, [2, 3, 56]],
    [rc4x128, [2, 3, 128]],
    [rc4Filter, [4, 4, 128]],
    [{ ...rc4Filter, Length: 16, keyLength: 16 }, [4, 4, 128]],
    [{ ...rc4Filter, Length: 128, keyLength: 5 }, [4, 4, 40]],
    [{ ...rc4Filter, Length: 40 }, [4, 4, 40]],
    [aes128, [4, 4, 128]],
    [{ ...aes256, Length: 128 }, [5, 5, 256]],
    [revision6, [5, 6, 256]],
  ])("is written as it was read: %o", (entries, expected) => {
    const source = dictionaryOf(entries);
    const saved = read(source).saveToDictionary(new PdfDictionary());
    expect(numbersOf(saved)).toEqual(expected);
    expect(saved.getString("O")!.data).toEqual(new Uint8Array(entries.V === 5 ? 48 : 32));
    const method = saved.getDictionary("CF")?.getDictionary("StdCF")?.getName("CFM");
    expect(method).toBe(entries.method);
  });

  test.each([
    [{ V: 4, R: 3, method: "V2" }, "V and R entries of the Encryption dictionary does not match."],
    [{ V: 2, R: 3, Length: 60 }, "Invalid/Unsupported security dictionary."],
    [{ V: 4, R: 4 }, "Invalid/Unsupported security dictionary."],
  ])("is refused: %o", (entries, message) => {
    expect(() => read(dictionaryOf(entries))).toThrow(message);
  });

  test("may leave strings in clear", () => {
    const dictionary = dictionaryOf(aes128);
    dictionary.setName("StrF", "Identity");
    const encryptor = read(dictionary);
    expect(encryptor.cipher.encryptsStrings).toBe(false);
    expect(encryptor.saveToDictionary(new PdfDictionary()).getName("StrF")).toBe("Identity");
  });

  test("may lack the zeros at the end of its values", () => {
    const encryptor = new PdfEncryptor();
    encryptor.userPassword = "secret";
    const dictionary = encryptor.saveToDictionary(new PdfDictionary());
    const value = dictionary.getString("U")!.data;
    dictionary.addItems("U", PdfString.fromBytes(value.subarray(0, 16)));
    const id = encryptor.fileID.at(0) as PdfString;
    expect(read(dictionary).checkPassword("secret", id, true)).toBe(true);
  });

  test("of another security handler is refused", () => {
    const dictionary = dictionaryOf(rc4x128);
    dictionary.setName("Filter", "Adobe.PubSec");
    expect(() => read(dictionary)).toThrow("Unsupported security filter");
  });

  test("of a new lock has RC4 with 128 bits and no permission", () => {
    const encryptor = new PdfEncryptor();
    encryptor.userPassword = "secret";
    const dictionary = encryptor.saveToDictionary(new PdfDictionary());
    expect(numbersOf(dictionary)).toEqual([2, 3, 128]);
    expect(dictionary.getNumber("P")).toBe(192);
    expect(dictionary.containsKey("CF")).toBe(false);
  });

  test.each([
    [-3904, ["none"]],
    [0, ["none"]],
    [4 + 2048 - 4096, ["print", "fullQualityPrint"]],
    [2 ** 32 - 4, 8],
  ])("grants what /P %i says", (P, expected) => {
    const { permissions } = read(dictionaryOf({ ...rc4x128, P }));
    expect(typeof expected === "number" ? permissions.length : permissions).toEqual(expected);
  });
});

test.each<[Entries, PdfPermissionsFlags[], number]>([
  [rc4x40, ["none"], -3904],
  [rc4x40, ["print", "copyContent"], -3884],
  [rc4x128, ["none"], 192],
  [rc4x128, ["print", "copyContent"], 212],
])("%o with the permissions %j has /P %i", (entries, permissions, expected) => {
  const encryptor = read(dictionaryOf(entries));
  encryptor.permissions = permissions;
  expect(encryptor.saveToDictionary(new PdfDictionary()).getNumber("P")).toBe(expected);
});

describe.each([
  ["RC4, 40 bits", rc4x40],
  ["RC4, 128 bits", rc4x128],
  ["AES-128", aes128],
  ["AES-256, revision 5", aes256],
  ["AES-256, revision 6", revision6],
])("%s", (_, entries) => {
  const lock = (user: string, owner: string) => {
    const encryptor = read(dictionaryOf(entries));
    encryptor.userPassword = user;
    encryptor.ownerPassword = owner;
    return encryptor;
  };

  test.each(["plain", "Grüße €", "Пароль", "a password that is longer than the 32 bytes of old"])(
    "opens with either password: %s",
    (password) => {
      const encryptor = lock(password, `${password[0]}owner`);
      const encrypted = encryptor.cipher.encryptData(7, 1, latin1Bytes("content"), true);
      for (const typed of [password, `${password[0]}owner`]) {
        const opened = reopen(encryptor, typed)!;
        expect(opened.cipher.encryptData(7, 1, encrypted, false)).toEqual(latin1Bytes("content"));
      }
      expect(reopen(encryptor, "")).toBeUndefined();
      expect(reopen(encryptor, "Plain")).toBeUndefined();
    },
  );

  test("opens without a password once the owner has emptied the user's", () => {
    const opened = reopen(lock("user", "owner"), "owner")!;
    const reader = opened.cipher;
    const old = opened.cipher.encryptData(3, 0, latin1Bytes("old"), true);
    opened.userPassword = "";
    expect(reopen(opened, "")).toBeDefined();
    expect(reopen(opened, "user")).toBeUndefined();
    expect(reopen(opened, "owner")).toBeDefined();
    expect(reader.encryptData(3, 0, old, false)).toEqual(latin1Bytes("old"));
  });

  test("keeps the user password when only the owner's changes", () => {
    const opened = reopen(lock("user", "owner"), "owner")!;
    opened.ownerPassword = "another";
    expect(reopen(opened, "user")).toBeDefined();
    expect(reopen(opened, "another")).toBeDefined();
    expect(reopen(opened, "owner")).toBeUndefined();
  });
});

describe("a document's security", () => {
  test("is off until there is a password", () => {
    const security = PdfSecurityHelper.getSecurity();
    const { encryptor } = security.helper;
    expect([encryptor.encrypt, security.userPassword, security.permissions.at(0)]).toEqual([
      false,
      "",
      "none",
    ]);
    expect(() => security.permissions.at(1)).toThrow("Index out of range");
    security.ownerPassword = "owner";
    expect(encryptor.encrypt).toBe(true);
    encryptor.encrypt = false;
    expect(encryptor.encrypt).toBe(false);
  });
});
