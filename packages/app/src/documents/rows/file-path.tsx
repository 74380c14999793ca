import { readable } from "@paperlon/platform";
import { Fragment } from "react";

/** A whole path. It may go on in the next line after each of its folders. */
export function FilePath({ path }: { path: string }) {
  return Array.from(readable(path).matchAll(/[^/]*\/?/g), ({ 0: part, index }) => (
    <Fragment key={index}>
      {part}
      <wbr />
    </Fragment>
  ));
}
