import { RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { L10n } from "../l10n/l10n.ts";
import { logger } from "../logger.ts";
import { whileAway } from "../placements/while-away.ts";

/** The host's own page, which knows every language of the application. */
const ownPage = "/policy";

/** Says in another window what becomes of people's data. */
export async function openPolicy(): Promise<void> {
  const address = findPolicy(RemoteConfigManager.appConfig.urlPolicy);
  await whileAway(async () => open(address, "_blank", "noopener"));
}

/** The address comes from outside, and may lead to no page at all. */
export function findPolicy(configured: string): URL {
  const own = new URL(ownPage, location.origin);
  own.searchParams.set("language", L10n.tr.languageTag);
  if (configured === "" || configured === ownPage) return own;
  const address = URL.canParse(configured) ? new URL(configured) : undefined;
  if (address?.protocol === "https:") return address;
  logger.error(`The configured privacy page can't be opened: ${configured}`);
  return own;
}
