/*
 * Draws a flag for each locale as SVG content without the svg element around it, which whoever
 * shows a flag has to supply. The drawings are built once, when the module loads. Striped flags
 * and those with a disc come from rows, columns and disc, while the others lay shapes over a
 * ground that must come first, since later SVG siblings cover earlier ones. The Record type
 * demands an entry for every LocaleName.
 */
import type { ReactNode } from "react";
import type { LocaleName } from "../../l10n/locales.ts";

/**
 * A five-pointed star around the origin, with its tip at (0, -1) and thus a radius of 1. So scale
 * sets its radius and translate its centre: translate(12 15) scale(5.2) puts the tip at (12, 9.8).
 * It must stay above flags, which reads it while it is being built; the helper functions below are
 * hoisted and may follow.
 */
const star = "m0-1 .225.69h.726l-.588.427.225.69L0 .382l-.588.426.225-.69-.588-.427h.726z";

/** The flag of the country that a language is at home in, on a square of 32 x 32 seen through a circle. */
export const flags: Readonly<Record<LocaleName, ReactNode>> = {
  fr: columns("#002654", "#fff", "#ce1126"),
  pt_BR: (
    <>
      <path fill="#009b3a" d="M0 0h32v32H0z" />
      <path fill="#fedf00" d="m16 5 13 11-13 11L3 16z" />
      <circle cx="16" cy="16" r="6" fill="#002776" />
      <path stroke="#fff" strokeWidth="1.4" d="M10.3 14.6a16 16 0 0 1 11 4" />
    </>
  ),
  es: (
    <>
      {rows("#aa151b", "#f1bf00", "#f1bf00", "#aa151b")}
      <path
        fill="#aa151b"
        d="M9 13h6v4.5a3 3 0 0 1-6 0zm1-1.4h4l.5-2.1-1.5.8-1-1.3-1 1.3-1.5-.8z"
      />
    </>
  ),
  en: (
    <>
      <path fill="#012169" d="M0 0h32v32H0z" />
      <path stroke="#fff" strokeWidth="6" d="m0 0 32 32m0-32L0 32" />
      <path stroke="#c8102e" strokeWidth="2" d="m0 0 32 32m0-32L0 32" />
      <path stroke="#fff" strokeWidth="9" d="M16 0v32M0 16h32" />
      <path stroke="#c8102e" strokeWidth="5" d="M16 0v32M0 16h32" />
    </>
  ),
  hi: (
    <>
      {rows("#ff9933", "#fff", "#138808")}
      <g stroke="#000080">
        <circle cx="16" cy="16" r="3.9" strokeWidth="0.8" />
        <circle cx="16" cy="16" r="1.8" strokeWidth="3.6" strokeDasharray="0.25 0.69" />
      </g>
    </>
  ),
  id: rows("#ce1126", "#fff"),
  ko: (
    <>
      <path fill="#fff" d="M0 0h32v32H0z" />
      <g transform="rotate(33.7 16 16)">
        <circle cx="16" cy="16" r="6.4" fill="#0047a0" />
        <path
          fill="#cd2e3a"
          d="M9.6 16a6.4 6.4 0 0 1 12.8 0 3.2 3.2 0 0 1-6.4 0 3.2 3.2 0 0 0-6.4 0z"
        />
      </g>
      <g stroke="#000" strokeWidth="1.1">
        <path d="M13 3.4h6m-6 1.8h6M13 7h6" transform="rotate(-56.3 16 16)" />
        <path d="M13 3.4h2.6m.8 0H19m-6 1.8h6M13 7h2.6m.8 0H19" transform="rotate(56.3 16 16)" />
        <path d="M13 3.4h6m-6 1.8h2.6m.8 0H19M13 7h6" transform="rotate(-123.7 16 16)" />
        <path
          d="M13 3.4h2.6m.8 0H19m-6 1.8h2.6m.8 0H19M13 7h2.6m.8 0H19"
          transform="rotate(123.7 16 16)"
        />
      </g>
    </>
  ),
  ja: disc("#fff", "#bc002d", 16),
  de: rows("#000", "#dd0000", "#ffce00"),
  pt: (
    <>
      <path fill="#da291c" d="M0 0h32v32H0z" />
      <path fill="#046a38" d="M0 0h13v32H0z" />
      <circle cx="13" cy="16" r="5" stroke="#ffe900" strokeWidth="1.8" />
      <path fill="#fff" stroke="#da291c" d="M10.5 13h5v3.6a2.5 2.5 0 0 1-5 0z" />
    </>
  ),
  ar: (
    <>
      <path fill="#006c35" d="M0 0h32v32H0z" />
      <g stroke="#fff" strokeWidth="1.3" strokeLinecap="round" strokeLinejoin="round">
        <path d="M8.5 10v4.2c0 1.6 2.6 1.6 2.6 0V11m2.5-1.5v5.2M16 11v2.2c0 1.8 3 1.8 3 0V10m2.3 3.2c.3 1.8 2.6 1.5 2.6-.4V9.5M10 17.4h12" />
        <path d="M8.5 22h14.8m-2.3-1.4v2.8" />
      </g>
    </>
  ),
  bn: disc("#006a4e", "#f42a41", 14.5),
  ru: rows("#fff", "#0039a6", "#d52b1e"),
  tr: (
    <>
      <path fill="#e30a17" d="M0 0h32v32H0z" />
      <path fill="#fff" d="M17.6 20.6a6.6 6.6 0 1 1 0-9.2 5.3 5.3 0 1 0 0 9.2z" />
      <path fill="#fff" d={star} transform="translate(20.8 16) rotate(-18) scale(3.2)" />
    </>
  ),
  zh_Hans: chinese(),
  zh: chinese(),
};

/**
 * Lays the stripes side by side by drawing rows with x and y swapped, which is what this matrix
 * does. The first colour ends up on the left: of three stripes, the second starts at x = 10.67
 * instead of y = 10.67.
 */
function columns(...colors: string[]): ReactNode {
  return <g transform="matrix(0 1 1 0 0 0)">{rows(...colors)}</g>;
}

/**
 * Stacks stripes of equal height from the top down. A colour given twice in a row makes a stripe
 * of double height: the four colours of es are 8 high each, so its middle band is 16.
 */
function rows(...colors: string[]): ReactNode {
  const height = 32 / colors.length;
  // The index is the key because colours can repeat, and the stripes never change their order.
  return colors.map((color, index) => (
    <rect key={index} y={index * height} width="32" height={height} fill={color} />
  ));
}

/**
 * A disc of radius 8, halfway down a plain ground. Only its x varies: 16 is the middle, and the
 * 14.5 of bn moves it a little to the left.
 */
function disc(ground: string, color: string, x: number): ReactNode {
  return (
    <>
      <path fill={ground} d="M0 0h32v32H0z" />
      <circle cx={x} cy="16" r="8" fill={color} />
    </>
  );
}

/**
 * Called once for each of the two Chinese locales. Transforms apply from right to left, so each
 * star is scaled and turned around its own centre before it is moved. With translate last in the
 * list, its offset would be scaled and turned as well.
 */
function chinese(): ReactNode {
  return (
    <>
      <path fill="#ee1c25" d="M0 0h32v32H0z" />
      <g fill="#ffff00">
        <path d={star} transform="translate(12 15) scale(5.2)" />
        <path d={star} transform="translate(20 8.4) rotate(20) scale(1.8)" />
        <path d={star} transform="translate(23 12.4) rotate(45) scale(1.8)" />
        <path d={star} transform="translate(23 17.4) scale(1.8)" />
        <path d={star} transform="translate(20 21.4) rotate(20) scale(1.8)" />
      </g>
    </>
  );
}
