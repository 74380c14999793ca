/*
 * Serves one HTML page that tells people what happens to their data, in the best of the languages
 * that `texts` holds. A request passes from the route to `findLanguage`, which turns each wanted
 * tag into a key of the map, and then to `draw`, which fills the page with that key's texts.
 * `findLanguage` first looks for the very tag and then compares language and script by way of
 * `writingOf`. No state is kept between requests, so the answer depends only on the query and the
 * `accept-language` header.
 */
import type { FastifyInstance } from "fastify";
import { type PolicyText, texts } from "./texts.ts";

/**
 * Must stay a key of `texts`: it is looked up there without a check when nothing that was asked
 * for fits.
 */
const usualLanguage = "en";

/**
 * Says what becomes of people's data, to anybody who asks. The application names its own language, and
 * browsers send theirs.
 */
export function servePolicy(host: FastifyInstance): void {
  // The query value is typed as unknown because a URL may leave the parameter out or repeat it. It
  // is only ever used as text and looked up, so an odd value costs nothing but the match.
  host.get<{ Querystring: { language?: unknown } }>(
    "/policy",
    async ({ query, headers }, reply) => {
      // Without the header the list is empty, and only the query's language is tried before the
      // usual one.
      const accepted = headers["accept-language"]?.split(",") ?? [];
      // The query comes first, so the application's choice wins over the browser's. When it is
      // missing, the text is "undefined", which is no valid tag and so finds nothing. Weights are
      // cut off and the header's own order counts: "de-AT,de;q=0.9" gives "de-AT" and then "de".
      const wanted = [`${query.language}`, ...accepted.map((range) => range.split(";")[0].trim())];
      // Wishes that match nothing become undefined and are passed over, so the first one that can
      // be met decides. With "xx, ja, fr" that is "ja".
      const language = wanted.map(findLanguage).find(Boolean) ?? usualLanguage;
      // The same address gives different pages to different browsers, so `vary` tells caches to
      // keep them apart by that header. The language is a key of the map here, either found in it
      // or the usual one, which is why the lookup needs no fallback.
      return reply
        .type("text/html; charset=utf-8")
        .header("vary", "accept-language")
        .send(draw(language, texts.get(language)!));
    },
  );
}

/** The language of the same name, or else the first one that is read alike. */
function findLanguage(tag: string): string | undefined {
  // The exact tag has to be tried first: "pt-BR" and "pt" are written alike, and the search below
  // would answer both with "pt", which comes earlier in the map.
  if (texts.has(tag)) return tag;
  // Undefined for a malformed tag, which then ends the search in the next line.
  const wanted = writingOf(tag);
  // Keys are tried in the order of the map. "pt-PT" isn't among them, but becomes "pt-Latn" and so
  // finds "pt"; "zh-TW" becomes "zh-Hant" and finds the key of that name.
  return wanted && [...texts.keys()].find((language) => writingOf(language) === wanted);
}

/**
 * Reduces a tag to language and script, so that regions don't stand in the way of a match: "de-AT"
 * and "de" both give "de-Latn".
 */
function writingOf(tag: string): string | undefined {
  // The constructor throws a RangeError for a malformed tag, such as the "*" that
  // `accept-language` may contain. Uncaught, it would fail the whole request, though a later wish
  // might still be met.
  try {
    // `maximize` adds the likely script where the tag names none. Without it "zh-TW" would have no
    // script and couldn't be told from simplified Chinese; plain "zh" becomes "zh-Hans".
    const { language, script } = new Intl.Locale(tag).maximize();
    // Both parts are needed: the script alone would make German and French alike, and the language
    // alone would mix the two Chinese texts.
    return `${language}-${script}`;
  } catch {
    // Anybody may ask for anything.
    return undefined;
  }
}

/**
 * Builds the whole page as one string. The texts are put in as they are, without escaping, so they
 * have to be fit for HTML already: a bare "<" in one of them would be read as markup.
 */
function draw(language: string, { title, promise, stays, leaves, note }: PolicyText): string {
  // The first entry of `leaves` is the heading of its section, and each of the others becomes a
  // list item. With four cases the list has four items, and with none it would be empty.
  const [heading, ...cases] = leaves;
  // The `lang` attribute also switches on the style rules for Japanese and Korean. Arabic is the
  // only language here that is set from right to left; another such language has to be added to
  // this condition as well as to `texts`. `style` is declared further down, which works because
  // this runs on a request, after the module has been evaluated.
  return `<!doctype html>
<html lang="${language}" dir="${language === "ar" ? "rtl" : "ltr"}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title} – Paperlon</title>
<link rel="icon" href="/icon.svg" type="image/svg+xml">
<style>${style}</style>
</head>
<body>
<header><img src="/icon.svg" alt="" width="56" height="56"><h1>${title}</h1><p>${promise}</p></header>
<main>
<section><h2>${stays[0]}</h2><p>${stays[1]}</p></section>
<section><h2>${heading}</h2><ul>${cases.map((text) => `<li>${text}</li>`).join("")}</ul></section>
</main>
<footer>${note}</footer>
</body>
</html>
`;
}

/**
 * Goes into the page itself, so that no second request is needed for it. The `:lang` rules change
 * where lines break: Japanese between phrases where the browser can do that, Korean only at spaces
 * rather than within words. The list's indent is given as `padding-inline-start`, so it moves to
 * the right-hand side in Arabic without a rule of its own.
 */
const style = `
:root { color-scheme: light; background: #fbfbfb; color: #404040; font: 1rem/1.55 system-ui, sans-serif; }
:root:lang(ja) { word-break: auto-phrase; }
:root:lang(ko) { word-break: keep-all; }
body { max-width: 38rem; margin: auto; padding: 2rem max(1rem, env(safe-area-inset-left)) 3rem; }
h1, h2, p, ul { margin: 0; }
header { display: grid; gap: 0.5rem; justify-items: center; margin-bottom: 1.5rem; text-align: center; text-wrap: balance; }
h1 { color: #252525; font-size: 1.5rem; line-height: 1.25; overflow-wrap: anywhere; }
section { margin-top: 1rem; padding: 1.25rem; border-radius: 1rem; background: #fff; box-shadow: 0 1px 8px rgb(0 0 0 / 0.05); }
h2 { margin-bottom: 0.5rem; color: #252525; font-size: 1.1rem; line-height: 1.35; }
ul { display: grid; gap: 0.75rem; padding: 0; padding-inline-start: 1.1rem; }
li::marker { color: #ef2e1d; }
footer { margin-top: 1.25rem; padding-inline: 1.25rem; color: #595959; font-size: 0.875rem; }
`;
