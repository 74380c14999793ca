import { bool, optionalText, record, type Value } from "./fields.ts";

/** What the attribution service is started with: the configuration's "adjust_config". */
export type AdjustConfig = Value<typeof readAdjustConfig>;

export const readAdjustConfig = record({
  fullAdsOption: record({
    useNull: bool(false),
    useEmpty: bool(false),
    useUnAttributed: bool(false),
    maxFull: bool(false),
  }),
  apiToken: optionalText,
  appToken: optionalText,
  /** Names the event of an advertisement that was seen. */
  eventToken: optionalText,
  /** Names the event that reports four fifths of what an advertisement paid, if it is wanted. */
  event80Token: optionalText,
});
