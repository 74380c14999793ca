import { L10n } from "./l10n.ts";

const symbolOf = (name: string) => Symbol.for(`react-aria.i18n.${name}`);

/** The only word of the component library that anybody meets here. It lacks some of our languages. */
const words = { "@react-aria/overlays": { dismiss: () => L10n.tr.close } };

/** Has the component library take its words from ours. It looks for them when it first needs one. */
export function provideLibraryWords(): void {
  // It asks for one language, and gets the user's whichever that is.
  Object.assign(globalThis, { [symbolOf("locale")]: "en-US", [symbolOf("strings")]: words });
}
