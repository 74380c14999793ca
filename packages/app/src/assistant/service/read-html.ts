/** Plain text, or an element without attributes. */
export type HtmlNode = string | HtmlElement;

export interface HtmlElement {
  readonly name: HtmlElementName;
  readonly children: readonly HtmlNode[];
}

export type HtmlElementName = (typeof plainElements)[number];

/** All that a text by strangers may consist of. */
const plainElements = [
  ...(["h1", "h2", "h3", "p", "div", "blockquote", "pre", "ul", "ol", "li", "br", "hr"] as const),
  ...(["table", "caption", "thead", "tbody", "tfoot", "tr", "th", "td"] as const),
  ...(["b", "i", "u", "s", "sub", "sup"] as const),
] as const;

/** Other elements that are shown as one of these. */
const likenesses: Partial<Record<HtmlElementName, readonly string[]>> = {
  b: ["strong"],
  i: ["em"],
  h3: ["h4", "h5", "h6"],
  // Without them, what stands below each other would be one word.
  div: ["section", "article", "header", "footer", "main", "aside", "figure", "dl", "dt", "dd"],
};

const shownAs = new Map(
  plainElements.flatMap((name) =>
    [name, ...(likenesses[name] ?? [])].map((like) => [like, name] as const),
  ),
);

/** What stands in these is no text for people. */
const unreadable = new Set(["script", "style", "title", "iframe", "noembed", "noframes"]);

/** Elements further in than anybody writes would take long to lay out, and run off the paper. */
const deepest = 24;

/** Begins what only looks like an element, such as <somebody@example.com>, and would be lost. */
const noElement = /<(?!\/?[a-z][a-z\d-]*[\s/>]|[!?])/gi;

/**
 * Reads HTML that nobody vouches for. Of its elements only plain ones are left, and of the others
 * their text, so that what is made of it can load, run and cover nothing.
 */
export function readHtml(html: string): readonly HtmlNode[] {
  // A document made in this way runs no scripts and loads nothing.
  const text = html.replace(noElement, "&lt;");
  const { body } = new DOMParser().parseFromString(text, "text/html");
  for (const table of body.querySelectorAll("table")) splitCells(table);
  return readChildren(body);
}

/** Who wants a cell to be wider wants it as wide as the table. */
const mostColumns = 20;

/**
 * Merged cells become one that stands where they began. Empty ones before those that follow keep these
 * in their columns.
 */
function splitCells({ rows }: HTMLTableElement): void {
  /** For how many rows, from this one on, each column belongs to a cell that has begun. */
  let taken: number[] = [];
  for (const row of [...rows]) {
    let column = 0;
    for (const cell of [...row.cells]) {
      while (taken[column] > 0) column++;
      while (cell.cellIndex < column) row.insertCell(cell.cellIndex);
      const end = column + Math.min(cell.colSpan, mostColumns);
      for (; column < end; column++) taken[column] = cell.rowSpan;
    }
    taken = taken.map((rowCount) => rowCount - 1);
  }
}

function readChildren({ childNodes }: Node, depth = 0): HtmlNode[] {
  return [...childNodes].flatMap((node): HtmlNode[] => {
    if (node instanceof Text) return [node.data];
    if (!(node instanceof Element) || unreadable.has(node.localName)) return [];
    const name = depth < deepest ? shownAs.get(node.localName) : undefined;
    const children = readChildren(node, name ? depth + 1 : depth);
    return name ? [{ name, children }] : children;
  });
}
