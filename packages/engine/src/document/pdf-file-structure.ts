const versions = {
  version1_0: "1.0",
  version1_1: "1.1",
  version1_2: "1.2",
  version1_3: "1.3",
  version1_4: "1.4",
  version1_5: "1.5",
  version1_6: "1.6",
  version1_7: "1.7",
  version2_0: "2.0",
} as const;

export type PdfVersion = keyof typeof versions;

/** How a document is written. */
export class PdfFileStructure {
  version: PdfVersion = "version1_7";

  /**
   * True unless changed: what is new is appended to the loaded file, which also keeps what was removed. False: the file
   * is written anew, as always after a change of its protection.
   */
  incrementalUpdate = true;

  /** @internal The version as it stands in a file's header. */
  get versionText(): string {
    return versions[this.version];
  }

  /** @internal Takes over what a file says; a version we don't know leaves things as they are. */
  readVersion(text: string | undefined): void {
    for (const [version, known] of Object.entries(versions)) {
      if (known === text) this.version = version as PdfVersion;
    }
  }
}
