import { documentsPath, FileError, files, type OwnPath } from "@paperlon/platform";
import { logger } from "../../logger.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import type { Signature } from "./signature.ts";
import { readSignature, writeSignature } from "./signature-records.ts";

const folder = `${documentsPath}/signature` as const;

export interface SavedSignature extends Signature {
  /** The file that it alone is in, so that two tabs never write over each other's. */
  readonly path: OwnPath;
}

/** The signatures that are kept, the oldest first. */
export class SignatureBox extends ValueCubit<readonly SavedSignature[]> {
  constructor() {
    super([]);
  }

  /** Reads what there is now: another tab may have added some. */
  async load(): Promise<void> {
    const paths = await findFiles();
    // All of them whole, with one request.
    const contents = await files.readEnds(paths, Number.POSITIVE_INFINITY);
    this.update(paths.flatMap((path, index) => read(path, contents[index])));
  }

  async add(signature: Signature): Promise<SavedSignature> {
    const path: OwnPath = `${folder}/${Date.now()}-${crypto.randomUUID()}`;
    await files.writeOwn(path, writeSignature(signature));
    const saved = { ...signature, path };
    this.update([...this.state, saved]);
    return saved;
  }

  async delete(signature: SavedSignature): Promise<void> {
    await files.remove(signature.path).catch(ignoreMissing);
    // Those here may have been read anew meanwhile.
    this.update(this.state.filter(({ path }) => path !== signature.path));
  }
}

/** The files in the order of their names, which begin with the time. */
async function findFiles(): Promise<OwnPath[]> {
  const paths: OwnPath[] = [];
  try {
    for await (const batch of files.walk(folder, [])) {
      for (const { path } of batch) paths.push(path as OwnPath);
    }
  } catch (error) {
    // The first signature makes the folder.
    ignoreMissing(error);
  }
  return paths.sort();
}

function read(path: OwnPath, data: Uint8Array): SavedSignature[] {
  try {
    return [{ ...readSignature(data), path }];
  } catch (error) {
    logger.error("A signature can't be read", error);
    return [];
  }
}

function ignoreMissing(error: unknown): void {
  if (!(error instanceof FileError && error.code === "missing")) throw error;
}
