import { optional, optionalText, snakeRecord, type Value } from "./fields.ts";

/** What notifications say: the configuration's "notification_content". */
export type NotificationModel = Value<typeof readNotificationModel>;

const baseContent = snakeRecord({ title: optionalText, message: optionalText });

export const readNotificationModel = snakeRecord({
  /** Of new files, by their kind. */
  newFile: optional(
    snakeRecord({
      pdf: optionalText,
      word: optionalText,
      excel: optionalText,
      ppt: optionalText,
      photo: optionalText,
    }),
  ),
  recent: optional(baseContent),
  killApp: optional(baseContent),
});
