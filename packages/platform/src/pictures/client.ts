export interface PictureChoice {
  /** Takes a photo instead, where there is a camera. */
  readonly isPhoto?: boolean;
  /** Takes no more than one. */
  readonly isSingle?: boolean;
  /** Takes any kind that browsers show. */
  readonly isAnyKind?: boolean;
}

/** All by name: phones turn pictures that they keep in other forms into one of these. */
const commonKinds = "image/jpeg,image/png";
const otherKinds = "image/webp,image/gif,image/bmp,image/avif";

/** Browsers keep a second chooser, as for a double tap, until the first has closed. In milliseconds. */
const openingTime = 1000;
let lastOpening = Number.NEGATIVE_INFINITY;

/** Safari forgets an input that nothing else holds while its chooser is open, and what is chosen with it. */
const openInputs = new Set<HTMLInputElement>();

/**
 * Lets the user pick pictures: none, or some in the order that the browser's chooser gives. While one
 * is about to open there are none.
 */
export async function pickPictures({
  isPhoto = false,
  isSingle = false,
  isAnyKind = false,
}: PictureChoice = {}): Promise<readonly File[]> {
  if (performance.now() - lastOpening < openingTime) return [];
  lastOpening = performance.now();
  const input = document.createElement("input");
  input.type = "file";
  input.accept = isAnyKind ? `${commonKinds},${otherKinds}` : commonKinds;
  if (isPhoto) input.capture = "environment";
  else input.multiple = !isSingle;
  openInputs.add(input);
  return new Promise((resolve) => {
    const answer = () => {
      openInputs.delete(input);
      lastOpening = Number.NEGATIVE_INFINITY;
      resolve([...(input.files ?? [])]);
    };
    input.addEventListener("change", answer);
    input.addEventListener("cancel", answer);
    input.click();
  });
}

/** A picture that stays, also when its file is deleted or changed before it is used. */
export async function copyPicture(file: File): Promise<File> {
  return new File([await file.arrayBuffer()], file.name, file);
}
