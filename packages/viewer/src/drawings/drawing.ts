import type { PdfPoint } from "@paperlon/engine";

/** What texts and pictures have in common. */
interface Standing {
  /** Where the top left corner is without the turn that follows, in points of the unturned page. */
  readonly position: Pick<PdfPoint, "x" | "y">;
  /** By how many degrees it is turned clockwise about its middle. At 0 people see it upright on any page. */
  readonly angle: number;
  /** From 0, clear, to 1, opaque. */
  readonly opacity: number;
}

/** It is as large as its lines. */
export interface DrawnText extends Standing {
  readonly type: "text";
  readonly text: string;
  readonly font: "helvetica" | "timesRoman";
  /** In points; also the height of a line. */
  readonly fontSize: number;
  /** In the form "#rrggbb". */
  readonly color: string;
  /** Where lines break, in points. Without it only the text's own line breaks end them. */
  readonly maxWidth?: number | undefined;
  /** Where the shorter lines stand. */
  readonly alignment: "left" | "center" | "right";
}

export interface DrawnPicture extends Standing {
  readonly type: "picture";
  /** Any picture that browsers show. It fills its place. */
  readonly file: Blob;
  /** In points. */
  readonly width: number;
  readonly height: number;
}

export interface DrawnStroke {
  readonly type: "stroke";
  /** SVG path data in points of the unturned page: the commands M, L, C and Z, with blanks between numbers. */
  readonly path: string;
  /** In points. */
  readonly lineWidth: number;
  /** In the form "#rrggbb". */
  readonly color: string;
  /** From 0, clear, to 1, opaque. */
  readonly opacity: number;
}

/** All that is to be seen of a drawing. */
export type DrawingLook = DrawnText | DrawnPicture | DrawnStroke;

let lastID = 0;

/** What a drawing is at one moment. */
interface DrawingState<Look> {
  readonly look: Look;
  /** Whether it is seen on its page. */
  readonly isShown: boolean;
  /** How the last step has left it; undefined while that is nowhere. */
  readonly kept: Look | undefined;
}

/** A text, picture or stroke that an application lays on a page. */
export class Drawing<Look extends DrawingLook = DrawingLook> {
  /** Tells it from all others. */
  readonly id = ++lastID;
  /** Counts from 1. */
  readonly pageNumber: number;
  /** @internal */
  state: DrawingState<Look>;
  /** @internal What it belongs to. */
  owner: object | undefined;

  constructor(pageNumber: number, look: Look) {
    this.pageNumber = pageNumber;
    this.state = { look, isShown: false, kept: undefined };
  }

  /** As it is seen now, or was last: another object after each change. */
  get look(): Look {
    return this.state.look;
  }
}
