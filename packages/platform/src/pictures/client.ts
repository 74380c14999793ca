export interface PictureChoice {
  /** Takes a photo instead, where there is a camera. */
  readonly isPhoto?: boolean;
  /** Takes no more than one. */
  readonly isSingle?: boolean;
}

/** Browsers keep a second chooser, as for a double tap, until the first has closed. In milliseconds. */
const openingTime = 1000;
let lastOpening = Number.NEGATIVE_INFINITY;

/**
 * Lets the user pick pictures: none, or some in the order that the browser's chooser gives. While one
 * is about to open there are none.
 */
export async function pickPictures({
  isPhoto = false,
  isSingle = false,
}: PictureChoice = {}): Promise<readonly File[]> {
  if (performance.now() - lastOpening < openingTime) return [];
  lastOpening = performance.now();
  const input = document.createElement("input");
  input.type = "file";
  // Phones turn pictures that they keep in other forms into one of these.
  input.accept = "image/jpeg,image/png";
  if (isPhoto) input.capture = "environment";
  else input.multiple = !isSingle;
  return new Promise((resolve) => {
    const answer = () => {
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
