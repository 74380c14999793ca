import { type Color, fromHex } from "./color.ts";

/** What people draw and write in. */
export const backgroundColors = read(
  `000000 fefffe 01c7fc 3a87fd 5e30eb be38f3 e63b7a fe6250 fe8648 feb43f fecb3e fff76b e4ef65
  96d35f`,
);

/** What people mark text in: the same, with white at the end. */
export const colorsEdit: readonly Color[] = [
  backgroundColors[0],
  ...backgroundColors.slice(2),
  backgroundColors[1],
];

/** What people sign in. */
export const colorsSign = read(
  `000000 444444 777777 aaaaaa cccccc ffffff d76263 eb5757 e62238 ffc09d f2994a fcf485 f2c94c
  c5fb72 6bd928 0000fe fb88ff 9b51e0 a42f87 ff809d`,
);

/** Greys, then twelve hues from dark to light. */
export const colorGridData = read(`
  fefffe ebebeb d6d6d6 c2c2c2 adadad 999999 858585 707070 5c5c5c 474747 333333 000000
  00374a 011d57 11053b 2e063d 3c071b 5c0701 5a1c00 583300 563d00 666100 4f5504 263e0f
  004d65 012f7b 1a0a52 450d59 551029 831100 7b2900 7a4a00 785800 8d8602 6f760a 38571a
  016e8f 0042a9 2c0977 61187c 791a3d b51a00 ad3e00 a96800 a67b01 c4bc00 9ba50e 4e7a27
  008cb4 0056d6 371a94 7a219e 99244f e22400 da5100 d38301 d19d01 f5ec00 c3d117 669d34
  00a1d8 0061fd 4d22b2 982abc b92d5d ff4015 ff6a00 ffab01 fcc700 fefb41 d9ec37 76bb40
  01c7fc 3a87fd 5e30eb be38f3 e63b7a fe6250 fe8648 feb43f fecb3e fff76b e4ef65 96d35f
  52d6fc 74a7ff 864ffd d357fe ee719e ff8c82 fea57d fec777 fed977 fff994 eaf28f b1dd8b
  93e3fc a7c6ff b18cfe e292fe f4a4c0 ffb5af ffc5ab fed9a8 fde4a8 fffbb9 f1f7b7 cde8b5
  cbf0ff d2e2fe d8c9fe efcafe f9d3e0 ffdad8 ffe2d6 feecd4 fef1d5 fdfbdd f6fadb deeed4
`);

/** Opaque colours, each given by its red, green and blue. */
function read(colors: string): readonly Color[] {
  return (colors.match(/\w+/g) ?? []).map(fromHex);
}
