/*
 * Describes the tool that makes a PDF of pictures: its label, its icon and how its screen is
 * opened.
 */
import type { Tool } from "../../documents/tool.ts";
import { Picture } from "../../elements/icons/picture.tsx";
import { appRouter } from "../../navigation/app-router.ts";

export const imageToPdfTool: Tool = {
  label: (tr) => tr.imageToPdf,
  picture: ImageToPdfPicture,
  // Takes no document, unlike merging, because this tool begins with pictures that are picked on
  // its own screen.
  open: () => appRouter.push("ImageToPdfRoute"),
};

/** A picture on a sheet. */
function ImageToPdfPicture() {
  // The pale triangle is the sheet's folded corner, and the white frame with hills stands for the
  // picture.
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="#e7effb" />
      <path
        fill="var(--blue)"
        d="M11 11a3 3 0 0 1 3-3h10.500l6.5 6.500V31a3 3 0 0 1-3 3H14a3 3 0 0 1-3-3z"
      />
      <path fill="#a9c5f2" d="M24.5 8l6.5 6.500h-4a2.5 2.5 0 0 1-2.5-2.500z" />
      <rect x="14.5" y="18.5" width="13" height="10.5" rx="2" fill="#fff" />
      <path fill="var(--blue)" d="m16 27.5 3.5-4 2.5 2.5 2-2 2.5 3.500z" />
    </Picture>
  );
}
