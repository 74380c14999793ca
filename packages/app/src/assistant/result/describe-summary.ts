/*
 * Turns the record of a summary into headings, paragraphs and a list, in the node form that
 * translations are read into as well.
 */
import type { AppLocalizations } from "../../l10n/app-localizations.ts";
import type { HtmlElementName, HtmlNode } from "../service/read-html.ts";
import type { DocumentModel } from "../service/records.ts";

/** A summary as people read it: each part below its name. */
export function describeSummary(model: DocumentModel, tr: AppLocalizations): readonly HtmlNode[] {
  const { title, type, summary, keyPoints, conclusion } = model;
  // Without any points the list is left out together with its heading, as a missing conclusion is
  // below.
  const points = linesOf(keyPoints).map((line) => make("li", line));
  return [
    make("h3", tr.title),
    make("h2", title || "—"),
    make("h3", tr.type),
    make("p", type || "—"),
    make("h3", tr.summary),
    ...paragraphs(summary || "—"),
    ...(points.length > 0 ? [make("h3", tr.keyPoint), make("ul", ...points)] : []),
    ...(conclusion ? [make("h3", tr.conclusion), ...paragraphs(conclusion)] : []),
  ];
}

const make = (name: HtmlElementName, ...children: HtmlNode[]): HtmlNode => ({ name, children });

const paragraphs = (text: string) => linesOf(text).map((line) => make("p", line));

/**
 * Blank lines vanish and a missing text gives no lines: " a \n\n b" becomes ["a", "b"].
 */
function linesOf(text = ""): string[] {
  const lines = text.split("\n").map((line) => line.trim());
  return lines.filter(Boolean);
}
