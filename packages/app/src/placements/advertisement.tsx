import { useStateOf } from "../state/use-state-of.ts";
import { type AdPlace, advertising } from "./advertising.ts";

/** Stands where an advertisement may be. Where there is none, it takes no room. */
export function Advertisement({ place }: { place: AdPlace }) {
  const network = useStateOf(advertising);
  return network ? <network.View place={place} /> : null;
}
