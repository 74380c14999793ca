import { describe, expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { findFaults, runQpdf } from "../../../../tools/testing/qpdf.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfArgumentError } from "../../src/errors.ts";
import {
  PdfArray,
  type PdfDictionary,
  PdfReferenceHolder,
  PdfStream,
} from "../../src/primitives/index.ts";
import { listed } from "../../src/primitives/pdf-stream.ts";

const plainFile = buildFile(
  [
    "<</Type/Catalog/Pages 2 0 R/Metadata 6 0 R/Names<</EmbeddedFiles<</Names[(a)7 0 R]>>>>>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 200 100]>>",
    "<</Type/Page/Parent 2 0 R/Contents 4 0 R/Resources<<>>>>",
    stream("", "0 0 50 50 re f"),
    "<</Title(A title)/Subject<4865782074657874>>>",
    stream("/Type/Metadata/Subtype/XML", "<x:xmpmeta xmlns:x='adobe:ns:meta/'/>"),
    "<</Type/Filespec/F(a)/EF<</F 8 0 R>>>>",
    stream("/Type/EmbeddedFile", "An attached text"),
  ],
  "/Info 5 0 R",
);

function open(inputBytes: Uint8Array, password?: string): PdfDocument {
  return new PdfDocument({ inputBytes, password });
}

/** Every kind of encrypted value in the file. */
function contentOf(document: PdfDocument): string[] {
  const information = informationOf(document);
  const streams = [
    ...listed(pageOf(document).resolve("Contents")),
    document.helper.catalog.resolve("Metadata"),
    attachmentOf(document),
  ];
  return [
    ...["Title", "Subject"].map((key) => information.getString(key)!.value),
    ...streams.map((each) => latin1Text((each as PdfStream).getDecompressedData())),
  ];
}

function informationOf(document: PdfDocument): PdfDictionary {
  return document.helper.crossTable.trailer.getDictionary("Info")!;
}

function pageOf(document: PdfDocument): PdfDictionary {
  const pages = document.helper.catalog.getDictionary("Pages")!;
  return pages.getArray("Kids")!.resolve(0) as PdfDictionary;
}

function attachmentOf(document: PdfDocument): PdfStream {
  const names = document.helper.catalog.getDictionary("Names")!.getDictionary("EmbeddedFiles")!;
  const specification = names.getArray("Names")!.resolve(1) as PdfDictionary;
  return specification.getDictionary("EF")!.getDictionary("F") as PdfStream;
}

const content = contentOf(open(plainFile));

const ciphers: Record<string, string[]> = {
  "RC4, 40 bits": ["40"],
  "RC4, 128 bits": ["128"],
  "RC4 as a crypt filter, plain metadata": ["128", "--cleartext-metadata"],
  "AES-128": ["128", "--use-aes=y"],
  "AES-128, plain metadata": ["128", "--use-aes=y", "--cleartext-metadata"],
  "AES-256, revision 5": ["256", "--force-R5"],
  "AES-256, revision 6": ["256"],
  "AES-256, plain metadata": ["256", "--cleartext-metadata"],
};

describe.each(Object.entries(ciphers))("a file with %s", (_, cipher) => {
  const protect = (user: string, owner: string) =>
    runQpdf(plainFile, ["--allow-weak-crypto", ...["--encrypt", user, owner, ...cipher, "--"]]);

  test.each([
    ["user", "owner"],
    ["Grüße", "Schlüssel"],
    ["", "owner"],
  ])("opens with either password: %s, %s", (user, owner) => {
    const file = protect(user, owner);
    expect(contentOf(open(file, user))).toEqual(content);
    expect(contentOf(open(file, owner))).toEqual(content);
  });

  test("opens with no other password, and keeps it to itself", () => {
    expect(() => open(protect("user", "owner"), "User")).toThrow(
      expect.objectContaining({
        message: "Cannot open an encrypted document. The password is invalid.",
        value: undefined,
      }),
    );
  });

  test.each(["user", "owner"])("opens without one when it was unlocked as %s", (password) => {
    const document = open(protect("user", "owner"), password);
    document.security.userPassword = "";
    const unlocked = document.saveSync();
    expect(contentOf(open(unlocked))).toEqual(content);
    expect(findFaults(unlocked)).toBe("");
  });

  test.each(["user", "owner"])("that forbids nothing loses all protection: %s", (password) => {
    const document = open(protect("user", "owner"), password);
    document.security.unlock();
    const unlocked = document.saveSync();
    expect(latin1Text(unlocked)).not.toContain("/Encrypt");
    expect(contentOf(open(unlocked))).toEqual(content);
  });

  test("keeps what it forbids unless its owner unlocks it", () => {
    const forbidding = runQpdf(plainFile, [
      ...["--allow-weak-crypto", "--encrypt", "user", "owner", ...cipher],
      ...[cipher[0] === "40" ? "--print=n" : "--print=none", "--"],
    ]);
    const unlock = (password: string) => {
      const document = open(forbidding, password);
      document.security.unlock();
      return document.saveSync();
    };
    expect(latin1Text(unlock("owner"))).not.toContain("/Encrypt");
    const unlocked = unlock("user");
    expect(contentOf(open(unlocked))).toEqual(content);
    const facts = readEncryption(unlocked);
    expect(facts).toMatchObject({ userpasswordmatched: true, ownerpasswordmatched: false });
    expect(facts.capabilities.printlow).toBe(false);

    const copy = open(unlocked);
    copy.security.removeProtection();
    expect(latin1Text(copy.saveSync())).not.toContain("/Encrypt");
  });

  test.each(["disable", "generate"])("stays encrypted through an update: %s", (objectStreams) => {
    const file = runQpdf(protect("", "owner"), [`--object-streams=${objectStreams}`]);
    const document = open(file);
    const page = pageOf(document);
    const added = new PdfStream();
    added.write("60 0 50 50 re f");
    page.addItems("Contents", new PdfArray([page.get("Contents")!, new PdfReferenceHolder(added)]));
    informationOf(document).setString("Title", "Another title");

    const updated = document.saveSync();
    const [, subject, drawing, ...rest] = content;
    expect(contentOf(open(updated, "owner"))).toEqual([
      ...["Another title", subject, drawing, "60 0 50 50 re f"],
      ...rest,
    ]);
    expect(latin1Text(updated)).not.toContain("Another title");
    expect(findFaults(updated)).toBe("");
  });
});

test("a file without protection stays as it is when it is unlocked", () => {
  const document = open(plainFile, "any");
  document.security.unlock();
  expect(document.saveSync()).toEqual(plainFile);
});

test.each([
  ["secret", "736563726574"],
  ["Grüße", "4772fcdf65"],
  ["5€", "35e282ac"],
])("a file locked with %s opens with it alone, as other programs write it", (password, bytes) => {
  const document = open(plainFile);
  document.security.userPassword = password;
  const locked = document.saveSync();
  const decrypted = runQpdf(locked, [
    `--password=${bytes}`,
    "--password-mode=hex-bytes",
    "--decrypt",
  ]);
  expect(contentOf(open(decrypted))).toEqual(content);
  expect(findFaults(locked)).toContain("invalid password");
  expect(() => open(locked)).toThrow("password");
  expect(contentOf(open(locked, password))).toEqual(content);
});

describe("a locked file", () => {
  const lock = (file: Uint8Array, password = "Schlüssel") => {
    const document = open(file);
    document.security.lock(password);
    return document.saveSync();
  };
  test("is safe from all who don't know its password, who may do everything", () => {
    const locked = lock(plainFile);
    expect(() => open(locked)).toThrow("password");
    expect(contentOf(open(locked, "Schlüssel"))).toEqual(content);
    const { parameters, capabilities } = readEncryption(locked, "Schlüssel");
    expect(parameters).toMatchObject({ R: 6, V: 5, P: -4, method: "AESv3", bits: 256 });
    expect(new Set(Object.values(capabilities))).toEqual(new Set([true]));
    expect(findFaults(locked, "Schlüssel")).toBe("");

    const unlocked = open(locked, "Schlüssel");
    unlocked.security.unlock();
    expect(latin1Text(unlocked.saveSync())).not.toContain("/Encrypt");
  });

  test("is not taken for an open one when its end is missing", () => {
    const locked = lock(plainFile);
    const document = open(locked, "Schlüssel");
    informationOf(document).setString("Title", "Another title");
    const cut = (file: Uint8Array) => file.subarray(0, latin1Text(file).lastIndexOf("/Encrypt"));
    expect(() => open(cut(locked))).toThrow("Invalid cross reference table.");
    const updated = cut(document.saveSync());
    expect(() => open(updated)).toThrow("password");
    expect(contentOf(open(updated, "Schlüssel"))).toEqual(content);
  });

  describe("stays closed", () => {
    const encryption = ["--encrypt", "user", "owner", "128", "--use-aes=y", "--"];
    const locked = runQpdf(plainFile, ["--static-id", "--static-aes-iv", ...encryption]);
    const text = latin1Text(locked);

    test.each([1, 14])("whatever part of it is overwritten: %d bytes", (count) => {
      // Without this word alone it says that it is open.
      const word = text.lastIndexOf("/Encrypt");
      for (let start = 0; start < locked.length; start++) {
        if (start > word - count && start < word + "/Encrypt".length) continue;
        const damaged = locked.slice().fill(0x78, start, start + count);
        expect(() => open(damaged), `${start}`).toThrow(PdfArgumentError);
      }
    });

    test.each([/.Encrypt.*/, /.Root.*(?=>>)/])("when its trailer lacks %s", (part) => {
      const damaged = latin1Bytes(text.replace(part, ""));
      expect(() => open(damaged)).toThrow("Invalid cross reference table.");
    });
  });

  test.each([
    ["１２３４", "1234"],
    ["x".repeat(130), "x".repeat(127)],
  ])("opens whether or not a program prepares the password: %s", (password, prepared) => {
    const locked = lock(plainFile, password);
    // This program cuts passwords, and the renderer takes them as they are.
    for (const typed of [password, prepared]) {
      expect(findFaults(locked, typed)).toBe("");
      expect(new RenderedFile(locked, typed).pageCount).toBe(1);
      expect(contentOf(open(locked, typed))).toEqual(content);
    }
  });

  test("needs its password also when a program would leave nothing of it", () => {
    const locked = lock(plainFile, "\u00ad");
    expect(() => open(locked)).toThrow("password");
    expect(contentOf(open(locked, "\u00ad"))).toEqual(content);
  });

  test("keeps what its owner has forbidden", () => {
    const options = ["--encrypt", "", "owner", "256", "--print=none", "--"];
    const locked = lock(runQpdf(plainFile, options));
    expect(contentOf(open(locked, "Schlüssel"))).toEqual(content);
    const facts = readEncryption(locked, "Schlüssel");
    expect(facts).toMatchObject({ userpasswordmatched: true, ownerpasswordmatched: false });
    expect([facts.capabilities.printlow, facts.capabilities.modify]).toEqual([false, true]);
  });
});

describe("a file that encrypts only its attachments", () => {
  const document = open(
    runQpdf(plainFile, ["--encrypt", "", "owner", "128", "--use-aes=y", "--"]),
    "owner",
  );
  document.security.userPassword = "user";
  document.security.helper.encryptor.encryptOnlyAttachment = true;
  const file = document.saveSync();

  test("shows the rest without a password", () => {
    const opened = open(file);
    expect(informationOf(opened).getString("Title")!.value).toBe("A title");
    expect(() => attachmentOf(opened).getDecompressedData()).toThrow("password");
  });

  test("can be updated without its password, but not locked", () => {
    // Whether a password is asked for at the opening says nothing about what is encrypted.
    const asking = latin1Text(file).replace("/AuthEvent /EFOpen", "/AuthEvent/DocOpen");
    const opened = open(latin1Bytes(asking));
    informationOf(opened).setString("Title", "Another title");
    const updated = opened.saveSync();
    expect(latin1Text(updated)).toContain("(Another title)");
    expect(contentOf(open(updated, "user"))).toEqual(["Another title", ...content.slice(1)]);
    expect(() => opened.security.lock("another")).toThrow("password");
    opened.security.userPassword = "another";
    const message = "User password cannot be empty for encrypt only attachment.";
    expect(() => opened.saveSync()).toThrow(message);
  });

  test("keeps its attachments through saves, a new password and none", () => {
    const opened = open(file, "user");
    expect(contentOf(opened)).toEqual(content);
    expect(contentOf(open(opened.saveSync(), "user"))).toEqual(content);
    opened.security.userPassword = "another";
    expect(contentOf(open(opened.saveSync(), "another"))).toEqual(content);
    opened.security.userPassword = "";
    expect(contentOf(open(opened.saveSync()))).toEqual(content);
  });

  test("can be read by others", () => {
    const decrypted = runQpdf(file, ["--password=user", "--decrypt", "--stream-data=uncompress"]);
    expect(latin1Text(decrypted)).toContain("An attached text");
  });
});

test("a file opens that another program has unlocked, though its encryption dictionary is still there", () => {
  const locked = runQpdf(plainFile, ["--encrypt", "user", "owner", "256", "--"]);
  const options = ["--decrypt", "--preserve-unreferenced", "--compress-streams=n"];
  const unlocked = runQpdf(locked, ["--password=user", ...options]);
  expect(latin1Text(unlocked)).toContain("/Filter /Standard");
  expect(contentOf(open(unlocked))).toEqual(content);
});

test("a file whose encryption dictionary is lost can't be opened", () => {
  const file = buildFile(["<</Type/Catalog/Pages 2 0 R>>", "<</Kids[]>>"], "/Encrypt 3 0 R");
  expect(() => open(file)).toThrow("security dictionary");
});

test("a stream whose type leads back to it is decrypted all the same", () => {
  const catalog = "<</Type/Catalog/Pages 2 0 R/Extra 3 0 R>>";
  const looped = stream("/Type 3 0 R", "content");
  const file = buildFile([catalog, "<</Type/Pages/Kids[]/Count 0>>", looped]);
  const { catalog: opened } = open(runQpdf(file, ["--encrypt", "", "owner", "256", "--"])).helper;
  const extra = opened.resolve("Extra") as PdfStream;
  expect(latin1Text(extra.getDecompressedData())).toBe("content");
});

/** What an independent program says of a file's encryption when it opens it. */
function readEncryption(file: Uint8Array, password = "") {
  const report = runQpdf(file, ["--json=2", "--json-key=encrypt", `--password=${password}`]);
  return JSON.parse(new TextDecoder().decode(report)).encrypt;
}
