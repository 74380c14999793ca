/*
 * Holds the line drawings as ready React elements in one table, built once when the module loads.
 * The elements carry no `svg` of their own: `Icon` looks one up by name and puts it in a frame
 * that sets no fill, the text's colour and a stroke width of 1.7, which a shape inherits unless it
 * sets its own. Drawings that several icons share come from the functions at the end. The table
 * calls them while it is being built, which works because function declarations are hoisted; as
 * `const` arrow functions they would throw there.
 */
import type { ReactNode } from "react";

/** Icons on a grid of 24 x 24, drawn with lines that take the text's colour. */
export const shapes = {
  add: <path d="M12 5v14M5 12h14" />,
  addCircle: (
    <>
      <circle cx="12" cy="12" r="8.7" />
      <path d="M12 8.3v7.4M8.3 12h7.4" />
    </>
  ),
  arrowBack: <path d="M19.5 12H5m6.5-6.5L5 12l6.5 6.5" />,
  arrowDown: <path d="m6 9.5 6 6 6-6" />,
  arrowRight: <path d="m9.5 6 6 6-6 6" />,
  arrowUp: <path d="m6 14.5 6-6 6 6" />,
  bell: (
    <path d="M12 4a5.2 5.2 0 0 0-5.2 5.2c0 4.6-1.8 5.7-1.8 6.8h14c0-1.1-1.8-2.2-1.8-6.8A5.2 5.2 0 0 0 12 4zm-2 15a2.1 2.1 0 0 0 4 0" />
  ),
  bookmark: bookmark(),
  bookmarkFill: bookmark("currentColor"),
  brush: (
    <>
      <path d="m9.6 12.4 8.3-8.2a1.9 1.9 0 0 1 2.7 2.7l-8 8.5" />
      <path d="M12.6 15.4a3.6 3.6 0 1 0-7.1-.2c0 2-.8 3.2-2.5 3.7 3.9 2.2 9.6 1.4 9.6-3.5z" />
    </>
  ),
  bulb: (
    <path d="M9.5 17.5h5M10 20.5h4M12 3.5a6 6 0 0 0-3.7 10.7c.8.7 1.2 1.5 1.2 2.3v1h5v-1c0-.8.4-1.6 1.2-2.3A6 6 0 0 0 12 3.5z" />
  ),
  camera: (
    <>
      <path d="M3.5 9.3A2.3 2.3 0 0 1 5.8 7h1.7l1.1-1.8c.3-.4.7-.7 1.2-.7h4.4c.5 0 .9.3 1.2.7L16.5 7h1.7a2.3 2.3 0 0 1 2.3 2.3v7.9a2.3 2.3 0 0 1-2.3 2.3H5.8a2.3 2.3 0 0 1-2.3-2.3z" />
      <circle cx="12" cy="13" r="3.6" />
    </>
  ),
  category: category(),
  categoryFilled: category("currentColor"),
  check: <path d="m5 12.8 4.6 4.6L19 7.6" />,
  checkBoxOff: <rect x="4" y="4" width="16" height="16" rx="4.5" />,
  checkBoxOn: (
    <>
      <rect x="4" y="4" width="16" height="16" rx="4.5" fill="currentColor" />
      <path d="m8 12.3 2.8 2.8L16 9.6" stroke="#fff" />
    </>
  ),
  circle: <circle cx="12" cy="12" r="8.5" />,
  circleFilled: (
    <>
      <circle cx="12" cy="12" r="8.5" />
      <circle cx="12" cy="12" r="4.5" fill="currentColor" stroke="none" />
    </>
  ),
  clean: (
    <>
      <circle cx="12" cy="12" r="9" fill="currentColor" stroke="none" opacity="0.55" />
      <path d="m9.2 9.2 5.6 5.6m0-5.6-5.6 5.6" stroke="#fff" />
    </>
  ),
  clock: (
    <>
      <circle cx="12" cy="12" r="8.7" />
      <path d="M12 7.2V12l3.2 2" />
    </>
  ),
  clockFilled: (
    <>
      <circle cx="12" cy="12" r="8.7" fill="currentColor" />
      <path d="M12 7.2V12l3.2 2" stroke="#fff" />
    </>
  ),
  close: <path d="m6 6 12 12M18 6 6 18" />,
  delete: (
    <path d="M4.5 6.5h15M9.5 6.5V5a1.5 1.5 0 0 1 1.5-1.5h2A1.5 1.5 0 0 1 14.5 5v1.5m3.3 0-.7 11.6a2.2 2.2 0 0 1-2.2 2.1H9.1a2.2 2.2 0 0 1-2.2-2.1L6.2 6.5m3.9 4.2v5.4m3.8-5.4v5.4" />
  ),
  detail: (
    <>
      <circle cx="12" cy="12" r="8.7" />
      <path d="M12 11.3v4.9M12 7.9v.05" />
    </>
  ),
  document: (
    <>
      {page()}
      <path d="M8.7 12.5h6.6m-6.6 3.7h4.4" />
    </>
  ),
  documentFilled: (
    <>
      {page("currentColor")}
      <path d="M8.7 12.5h6.6m-6.6 3.7h4.4" stroke="#fff" />
    </>
  ),
  download: (
    <path d="M12 4v11m0 0-4.2-4.2M12 15l4.2-4.2M4.5 16v2a2 2 0 0 0 2 2h11a2 2 0 0 0 2-2v-2" />
  ),
  expandList: <path d="M7.5 5v14m0 0-3.2-3.2M7.5 19l3.2-3.2M13.5 6.5h6.7m-6.7 5.2h5m-5 5.2h3.2" />,
  eyeLock: (
    <>
      {eye()}
      <path d="m4.5 4.5 15 15" />
    </>
  ),
  eyeOpen: eye(),
  folder: (
    <path d="M3.5 7.3a2.3 2.3 0 0 1 2.3-2.3h3.4c.7 0 1.3.3 1.7.8l1.1 1.5h6.2a2.3 2.3 0 0 1 2.3 2.3v7.1a2.3 2.3 0 0 1-2.3 2.3H5.8a2.3 2.3 0 0 1-2.3-2.3z" />
  ),
  globe: (
    <>
      <circle cx="12" cy="12" r="8.7" />
      <path d="M3.6 9.6h16.8M3.6 14.4h16.8M12 3.3c-5 4.6-5 12.8 0 17.4 5-4.6 5-12.8 0-17.4" />
    </>
  ),
  highlight: (
    <>
      <path d="m8.6 12.6 6.7-8.1 4.2 3.5-6.7 8.1-4.6.9zm1 1.3 2.6 2.1" />
      <path d="M4 20.3h16" strokeWidth="3" opacity="0.45" />
    </>
  ),
  home: (
    <path d="M4 11.2 10.7 5a2 2 0 0 1 2.6 0l6.7 6.2M6 9.6V18a2 2 0 0 0 2 2h8a2 2 0 0 0 2-2V9.6M10 20v-4.5a2 2 0 0 1 4 0V20" />
  ),
  image: (
    <>
      <rect x="3.5" y="4.5" width="17" height="15" rx="2.6" />
      <circle cx="8.6" cy="9.4" r="1.5" />
      <path d="m4 17 4.7-4.5 3 2.8 3.6-4.2 5 5" />
    </>
  ),
  lineMedium: penLine(4),
  lineThick: penLine(6.5),
  lineThin: penLine(1.7),
  lock: padlock("M8 10.5V8a4 4 0 0 1 8 0v2.5"),
  megaphone: (
    <path d="M4 10v4h3.2l8.3 4V6l-8.3 4zm14.2-.8a4 4 0 0 1 0 5.6M8 14.4l1 4.1h2.4l-.8-2.8" />
  ),
  menu: <path d="M4.5 7h15m-15 5h15m-15 5h15" />,
  longImage: (
    <>
      <rect x="6.5" y="3" width="11" height="18" rx="2.4" />
      <path d="m6.9 9.4 2.6-2.6 2.3 2.3 1.6-1.6 3.7 3.4M6.9 17.8l2.6-2.6 2.3 2.3 1.6-1.6 3.7 3.4M6.5 12h11" />
    </>
  ),
  merge: (
    <path d="m8 7.8 4-4 4 4M12 3.8v7.4c0 1.2-.5 2.3-1.4 3.1L5.5 19M12 11.2c0 1.2.5 2.3 1.4 3.1l5.1 4.7" />
  ),
  page: (
    <>
      <rect x="4" y="3.5" width="12" height="15" rx="2.5" />
      <path d="M8 20.8h9.5a2.7 2.7 0 0 0 2.7-2.7V7.5M8 8.3h4M8 12h4" />
    </>
  ),
  pickColor: (
    <path d="m10.6 8.3 5.1 5.1M12.1 9.8l3.7-4.4a2.2 2.2 0 0 1 3.1 3.1l-4.5 3.8m-3.1-3-6.3 6.3c-.4.4-.6.9-.6 1.4v.9l-1 1.4.8.8 1.4-1h.9c.5 0 1-.2 1.4-.6l6.3-6.3" />
  ),
  print: (
    <path d="M7.5 8V4.8c0-.7.6-1.3 1.3-1.3h6.4c.7 0 1.3.6 1.3 1.3V8m-9 8.5H6A2.5 2.5 0 0 1 3.5 14v-3.5A2.5 2.5 0 0 1 6 8h12a2.5 2.5 0 0 1 2.5 2.5V14a2.5 2.5 0 0 1-2.5 2.5h-1.5m-9-3h9v5.7c0 .7-.6 1.3-1.3 1.3H8.8c-.7 0-1.3-.6-1.3-1.3zm9.3-2.8v.05" />
  ),
  redo: <path d="m15.8 4.8 4.2 4.2-4.2 4.2M19.5 9h-9a5.2 5.2 0 0 0 0 10.4h4" />,
  rename: (
    <path d="M4 20h16M6.2 12.9l8.6-8.6a1.9 1.9 0 0 1 2.7 0l.9.9a1.9 1.9 0 0 1 0 2.7l-8.6 8.6-4.1.5zM13 6.1l3.6 3.6" />
  ),
  resize: <path d="M5 12V5h7M5 5l14 14m-7 0h7v-7" />,
  restart: <path d="M19.3 4.6v4.6h-4.6M19 9.2a7.8 7.8 0 1 0 .8 3.6" />,
  search: (
    <>
      <circle cx="10.8" cy="10.8" r="6.8" />
      <path d="m15.8 15.8 4.4 4.4" />
    </>
  ),
  selectList: (
    <path d="m3.8 6.6 1.6 1.6 2.9-3.1M3.8 12.9l1.6 1.6 2.9-3.1M3.8 19.2l1.6 1.6 2.9-3.1M12 6.8h8.2M12 13.1h8.2M12 19.4h8.2" />
  ),
  share: (
    <>
      <circle cx="17.3" cy="5.7" r="2.6" />
      <circle cx="6.4" cy="12" r="2.6" />
      <circle cx="17.3" cy="18.3" r="2.6" />
      <path d="m8.7 10.7 6.3-3.7m0 10-6.3-3.7" />
    </>
  ),
  shield: (
    <path d="M12 3.5l6.3 2.3c.7.3 1.2.9 1.2 1.7v4.3c0 4-2.9 7-7.5 8.7-4.6-1.7-7.5-4.7-7.5-8.7V7.5c0-.8.5-1.4 1.2-1.7zm-3.2 8.6 2.4 2.4 4.2-4.7" />
  ),
  sign: (
    <path d="M4 20h16M4 15.6c3.4-.5 7.6-5.6 7.6-9 0-3-2.8-2.7-3.4.6-.7 4 .5 8.6 2.6 8.6 1.6 0 2-2.9 3.2-2.9 1 0 .7 2 1.8 2 .8 0 1.3-1 2.2-1 .7 0 1 .8 2 .8" />
  ),
  split: (
    <>
      <path d="M12 3.5v2.2m0 3v2.2m0 3v2.2m0 3v1.4" />
      <path d="M8.5 5H5.8a1.8 1.8 0 0 0-1.8 1.8v10.4A1.8 1.8 0 0 0 5.8 19h2.7m7-14h2.7A1.8 1.8 0 0 1 20 6.8v10.4a1.8 1.8 0 0 1-1.8 1.8h-2.7" />
    </>
  ),
  star: <path d="m12 3.9 2.5 5.1 5.6.8-4.1 4 1 5.6-5-2.6-5 2.6 1-5.6-4.1-4 5.6-.8z" />,
  strikethrough: (
    <path d="M4 12h16M16.5 7.6C16 5.5 14.3 4.3 12 4.3c-2.6 0-4.5 1.4-4.5 3.5 0 1.9 1.4 2.7 3 3.2m-3.3 4.8c.5 2.4 2.4 3.7 4.9 3.7 2.8 0 4.7-1.4 4.7-3.7 0-.9-.3-1.6-.8-2.2" />
  ),
  text: <path d="M5 7.5V5h14v2.5M12 5v14m-2.5 0h5" />,
  textStyle: <path d="M3.5 18.5 8.7 5.5l5.2 13M5.2 14.3h7M16 10.5h5m-5 4h5m-5 4h5" />,
  threeDot: (
    <g fill="currentColor" stroke="none">
      <circle cx="12" cy="5.5" r="1.7" />
      <circle cx="12" cy="12" r="1.7" />
      <circle cx="12" cy="18.5" r="1.7" />
    </g>
  ),
  tuning: (
    <>
      <path d="M4 8h8.2m5.6 0H20M4 16h2.2m5.6 0H20" />
      <circle cx="15" cy="8" r="2.8" />
      <circle cx="9" cy="16" r="2.8" />
    </>
  ),
  underline: <path d="M6.8 4v7a5.2 5.2 0 0 0 10.4 0V4M5 20h14" />,
  undo: <path d="M8.2 4.8 4 9l4.2 4.2M4.5 9h9a5.2 5.2 0 0 1 0 10.4h-4" />,
  unlock: padlock("M8 10.5V7.3a4 4 0 0 1 7.8-1.2"),
  watermark: (
    <>
      <rect x="4.5" y="3.5" width="15" height="17" rx="2.5" />
      <path d="m8 15.5 8-7m-8 3 3.5-3m1 7 3.5-3" />
    </>
  ),

  zoomIn: (
    <>
      <circle cx="10.8" cy="10.8" r="6.8" />
      <path d="m15.8 15.8 4.4 4.4M10.8 8v5.6M8 10.8h5.6" />
    </>
  ),

  // The orders of lists: letters, a clock and bars, and the way they run.
  aToZ: (
    <>
      {downwards()}
      <path d="m3.5 10 3-6.5 3 6.5M4.5 8h4M4 14h5l-5 6h5" />
    </>
  ),
  zToA: (
    <>
      {downwards()}
      <path d="M4 4h5l-5 6h5m-5.5 10 3-6.5 3 6.5m-5-2h4" />
    </>
  ),
  newToOld: (
    <>
      {downwards()}
      <circle cx="7.7" cy="12" r="5" />
      <path d="M7.7 9.3V12l1.7 1.2" />
    </>
  ),
  oldToNew: (
    <>
      {upwards()}
      <circle cx="7.7" cy="12" r="5" />
      <path d="M7.7 9.3V12l1.7 1.2" />
    </>
  ),
  smallToLarge: (
    <>
      {downwards()}
      <path d="M3.5 5.5h2.2M3.5 12h5m-5 6.5h8" />
    </>
  ),
  largeToSmall: (
    <>
      {downwards()}
      <path d="M3.5 5.5h8m-8 6.5h5m-5 6.5h2.2" />
    </>
  ),
} satisfies Record<string, ReactNode>;

/**
 * The names come from the table's own keys, so a new entry is a valid name at once, and removing
 * one makes every typed use of it fail to compile, also in `directed`. This depends on `satisfies`
 * above: if the table were annotated as `Record<string, ReactNode>`, this type would widen to
 * `string` and misspelt names would pass.
 */
export type IconName = keyof typeof shapes;

/** Icons that point along the reading direction. */
export const directed: ReadonlySet<IconName> = new Set(["arrowBack", "arrowRight", "redo", "undo"]);

/**
 * Without an argument `fill` is undefined, React leaves the attribute out and the path inherits
 * `none` from the frame, which gives the outline. With `currentColor` the same path is filled, so
 * both icons keep exactly the same edge and one can replace the other without a shift.
 */
function bookmark(fill?: string) {
  return (
    <path
      fill={fill}
      d="M6.2 5.9a2.4 2.4 0 0 1 2.4-2.4h6.8a2.4 2.4 0 0 1 2.4 2.4v13.7c0 .6-.7 1-1.2.6L12 17.1l-4.6 3.1c-.5.4-1.2 0-1.2-.6z"
    />
  );
}

/**
 * The fill is set on the group and inherited by the four squares; left out, they stay outlines.
 * The squares run from 4 to 10.6 and from 13.4 to 20 both ways, so the gap is 2.8 and the margin 4
 * on each side. A change to one size has to keep these sums.
 */
function category(fill?: string) {
  return (
    <g fill={fill}>
      <rect x="4" y="4" width="6.6" height="6.6" rx="1.8" />
      <rect x="13.4" y="4" width="6.6" height="6.6" rx="1.8" />
      <rect x="4" y="13.4" width="6.6" height="6.6" rx="1.8" />
      <rect x="13.4" y="13.4" width="6.6" height="6.6" rx="1.8" />
    </g>
  );
}

/**
 * Only the shackle differs between locked and unlocked. Its path should begin on the body's upper
 * edge at y = 10.5, as the body has no fill and would not hide a part that reaches into it. The
 * locked one goes up from x = 8, arcs over to x = 16 and comes down 2.5 from y = 8, back to 10.5.
 * The unlocked one stops at 15.8, 6.1, which leaves its right end 4.4 above the body.
 */
function padlock(shackle: string) {
  return (
    <>
      <rect x="4.8" y="10.5" width="14.4" height="10" rx="2.6" />
      <path d={shackle} />
      <path d="M12 14.3v2.4" />
    </>
  );
}

/** What a pen of that width draws. */
function penLine(width: number) {
  // The width on the path overrides the frame's 1.7, so the icons differ in nothing but thickness.
  // Round caps add half the width at both ends: at 6.5 the line from x = 4.5 to 19.5 covers about
  // 1.25 to 22.75, still inside the box of 24. From a width of 9 on, the left cap would reach the
  // edge.
  return <path strokeWidth={width} d="M4.5 14.5c3.5-6.5 5.8-6.3 7.5-2.5s4 4 7.5-2.5" />;
}

/**
 * A sheet from 5 to 19 across and 3.5 to 20.5 down, with its upper right corner cut off. As in
 * `bookmark`, no fill means an outline. It draws no lines of text: callers add them after it,
 * since later elements are painted on top and white lines placed before a filled sheet would
 * vanish under it. The icon named `page` is a separate drawing and doesn't use this.
 */
function page(fill?: string) {
  return (
    <path
      fill={fill}
      d="M5 5.9a2.4 2.4 0 0 1 2.4-2.4h5.8c.5 0 1 .2 1.4.6l3.8 3.8c.4.4.6.9.6 1.4v8.8a2.4 2.4 0 0 1-2.4 2.4H7.4A2.4 2.4 0 0 1 5 18.1z"
    />
  );
}

/**
 * Both eye icons share this, and `eyeLock` adds a stroke from corner to corner over it, so the eye
 * itself stays in place when one is swapped for the other. The lids lie evenly around the centre,
 * from 2.8 to 21.2 across and 5.8 to 18.2 down.
 */
function eye() {
  return (
    <>
      <path d="M2.8 12S6.2 5.8 12 5.8 21.2 12 21.2 12 17.8 18.2 12 18.2 2.8 12 2.8 12z" />
      <circle cx="12" cy="12" r="2.7" />
    </>
  );
}

/**
 * The arrow keeps to the right, from x = 14.5 to 20.5, so what stands beside it must end before
 * that; the clock, for one, reaches 12.7. Both letter orders and both size orders use this same
 * arrow and swap the letters or bars instead. Only the clock icons tell their orders apart by the
 * arrow's direction.
 */
function downwards() {
  // After the shaft, `m0 0` starts a new stroke at the tip, 17.5, 19.5. The first barb goes to
  // 14.5, 16.5, and `m3 3` returns to the tip for the second.
  return <path d="M17.5 4.5v15m0 0-3-3m3 3 3-3" />;
}

/**
 * The mirror image of `downwards` about y = 12: the shaft covers the same 4.5 to 19.5, but is
 * drawn from the bottom so that the barbs start at its upper end. Change the two together, or the
 * arrow will jump when the order is switched.
 */
function upwards() {
  return <path d="M17.5 19.5v-15m0 0-3 3m3-3 3 3" />;
}
