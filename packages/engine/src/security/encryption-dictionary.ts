// ISO 32000-2, 7.6.2, 7.6.4.2 and 7.6.6: encryption dictionaries and their crypt filters.

import { PdfArgumentError } from "../errors.ts";
import { PdfDictionary, PdfString } from "../primitives/index.ts";

/** The key length in bits and the /V and /R that a document with changed settings gets. */
const algorithms = {
  rc4x40Bit: { keyLength: 40, version: 1, revision: 2, method: "V2" },
  rc4x128Bit: { keyLength: 128, version: 2, revision: 3, method: "V2" },
  aesx128Bit: { keyLength: 128, version: 4, revision: 4, method: "AESV2" },
  aesx256Bit: { keyLength: 256, version: 5, revision: 5, method: "AESV3" },
  aesx256BitRevision6: { keyLength: 256, version: 5, revision: 6, method: "AESV3" },
} as const;

type PdfEncryptionAlgorithm = keyof typeof algorithms;

/** What of a file is encrypted. */
export interface EncryptedParts {
  readonly strings: boolean;
  readonly streams: boolean;
  /** Embedded files may differ from all other streams. */
  readonly attachments: boolean;
  readonly metadata: boolean;
}

/** What an encryption dictionary says, but for what is made from the passwords. */
export interface EncryptionSettings {
  readonly algorithm: PdfEncryptionAlgorithm;
  /** The crypt filters' name for how data are encrypted. */
  readonly method: "V2" | "AESV2" | "AESV3";
  /** These three may differ from the algorithm's own in a file that was read. */
  readonly version: number;
  readonly revision: number;
  /** In bits. */
  readonly keyLength: number;
  /** As /P. */
  readonly permissionValue: number;
  readonly parts: EncryptedParts;
  /** The entry of /CF that names the method. */
  readonly filterName: string;
}

/** The entries that are made from the passwords. */
export interface PasswordValues {
  readonly O: Uint8Array;
  readonly U: Uint8Array;
  readonly OE?: Uint8Array;
  readonly UE?: Uint8Array;
  readonly Perms?: Uint8Array;
}

export const allParts: EncryptedParts = {
  strings: true,
  streams: true,
  attachments: true,
  metadata: true,
};

/** Whether strings stay in clear, and so do all streams but the embedded files. */
export function hasOnlyAttachments({ strings, streams, attachments }: EncryptedParts): boolean {
  return !strings && !streams && attachments;
}

/** The crypt filter that we write, and the one that leaves everything in clear. */
const standardFilter = "StdCF";
const plainFilter = "Identity";

/** Those of a document that was not encrypted before. */
export const newSettings: EncryptionSettings = {
  algorithm: "rc4x128Bit",
  ...algorithms.rc4x128Bit,
  permissionValue: 192,
  parts: allParts,
  filterName: standardFilter,
};

/** After a change nothing of a file's own version is kept but its algorithm. */
export function renewSettings(settings: EncryptionSettings): EncryptionSettings {
  const renewed = { ...settings, ...algorithms[settings.algorithm] };
  if (hasOnlyAttachments(settings.parts)) return renewed;
  // Earlier versions cannot say that their metadata are in clear.
  const metadata = renewed.version < 4 || settings.parts.metadata;
  return { ...renewed, parts: { ...allParts, metadata } };
}

export function readSettings(dictionary: PdfDictionary): EncryptionSettings {
  const handler = dictionary.getName("Filter") ?? "Standard";
  if (handler !== "Standard") {
    throw new PdfArgumentError("Invalid Format: Unsupported security filter", {
      code: "unsupported",
      value: handler,
    });
  }
  const version = dictionary.getInt("V");
  const revision = dictionary.getInt("R");
  if (version === 4 && revision !== 4) {
    throw new PdfArgumentError(
      "Invalid Format: V and R entries of the Encryption dictionary does not match.",
      { code: "damaged" },
    );
  }
  const crypt = version < 4 ? undefined : readCryptFilter(dictionary);
  const keyLength = readKeyLength(dictionary, version, crypt?.filter);
  const algorithm = findAlgorithm(version, revision, keyLength, crypt?.filter.getName("CFM"));
  const metadata = version < 4 || dictionary.getBoolean("EncryptMetadata") !== false;
  return {
    algorithm,
    method: algorithms[algorithm].method,
    version,
    revision,
    keyLength,
    permissionValue: dictionary.getInt("P"),
    parts: { ...allParts, ...crypt?.parts, metadata },
    filterName: crypt?.filterName ?? standardFilter,
  };
}

/** What is encrypted, and the filter that says how. */
function readCryptFilter(dictionary: PdfDictionary) {
  const streams = dictionary.getName("StmF") ?? plainFilter;
  const strings = dictionary.getName("StrF") ?? plainFilter;
  const attachments = dictionary.getName("EFF") ?? streams;
  const filters = dictionary.getDictionary("CF");
  const named = [streams, strings, attachments].find((name) => filters?.getDictionary(name));
  const filterName = named ?? standardFilter;
  const filter = filters?.getDictionary(filterName);
  if (!filter?.getName("CFM")) throw invalidDictionary();
  const parts = {
    strings: strings !== plainFilter,
    streams: streams !== plainFilter,
    attachments: attachments !== plainFilter,
  };
  return { filter, filterName, parts };
}

function readKeyLength(
  dictionary: PdfDictionary,
  version: number,
  filter: PdfDictionary | undefined,
): number {
  if (version > 5) throw invalidDictionary();
  if (version === 5) return 256;
  if (version === 1) return 40;
  if (filter && filter.getName("CFM") !== "V2") return 128;
  // Crypt filters have it in bytes or in bits, or leave it to the dictionary.
  const stated = filter?.getNumber("Length") ?? dictionary.getNumber("Length");
  let length = stated ?? (filter ? 128 : 40);
  if (filter && length < 40) length *= 8;
  if (length % 8 !== 0 || length < 40 || length > 128) throw invalidDictionary();
  return length;
}

function findAlgorithm(
  version: number,
  revision: number,
  keyLength: number,
  method = "V2",
): PdfEncryptionAlgorithm {
  if (version === 5) return revision === 6 ? "aesx256BitRevision6" : "aesx256Bit";
  if (method !== "V2") return "aesx128Bit";
  return keyLength === 40 ? "rc4x40Bit" : "rc4x128Bit";
}

export function readPasswordValues(dictionary: PdfDictionary, version: number): PasswordValues {
  const read = (key: string, length: number) => {
    const value = dictionary.getString(key)?.data;
    if (!value) throw invalidDictionary();
    // Some writers add zeros at the end, others leave them out.
    const whole = new Uint8Array(length);
    whole.set(value.subarray(0, length));
    return whole;
  };
  if (version < 5) return { O: read("O", 32), U: read("U", 32) };
  return {
    O: read("O", 48),
    U: read("U", 48),
    OE: read("OE", 32),
    UE: read("UE", 32),
    Perms: read("Perms", 16),
  };
}

export function invalidDictionary(): PdfArgumentError {
  return new PdfArgumentError("Invalid format: Invalid/Unsupported security dictionary.", {
    code: "damaged",
  });
}

/** Fills an empty dictionary. */
export function writeEncryption(
  dictionary: PdfDictionary,
  settings: EncryptionSettings,
  values: PasswordValues,
): void {
  const { algorithm, method, version, parts, filterName } = settings;
  if (hasOnlyAttachments(parts) && method === "V2") {
    throw new PdfArgumentError(
      "Encrypt only attachment is supported in AES algorithm with 128, 256 and 256Revision6 encryptions only.",
      { value: algorithm },
    );
  }
  dictionary.setName("Filter", "Standard");
  dictionary.setNumber("P", settings.permissionValue);
  for (const [key, value] of Object.entries(values)) {
    dictionary.addItems(key, PdfString.fromBytes(value));
  }
  dictionary.setNumber("Length", settings.keyLength);
  dictionary.setNumber("R", settings.revision);
  dictionary.setNumber("V", version);
  if (version >= 4) {
    const filterOf = (isEncrypted: boolean) => (isEncrypted ? filterName : plainFilter);
    dictionary.setName("StmF", filterOf(parts.streams));
    dictionary.setName("StrF", filterOf(parts.strings));
    if (parts.attachments !== parts.streams) dictionary.setName("EFF", filterOf(parts.attachments));
    if (!parts.metadata) dictionary.setBoolean("EncryptMetadata", false);
    dictionary.addItems("CF", createCryptFilters(settings));
  }
  dictionary.encrypt = false;
  dictionary.archive = false;
}

function createCryptFilters(settings: EncryptionSettings): PdfDictionary {
  const { method, keyLength, parts, filterName } = settings;
  const isForAttachments = hasOnlyAttachments(parts);
  const filter = new PdfDictionary();
  if (isForAttachments) filter.setName("Type", "CryptFilter");
  filter.setName("CFM", method);
  filter.setName("AuthEvent", isForAttachments ? "EFOpen" : "DocOpen");
  filter.setNumber("Length", keyLength / 8);
  const filters = new PdfDictionary();
  filters.addItems(filterName, filter);
  return filters;
}
