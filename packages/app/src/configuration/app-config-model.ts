import { bool, type Field, integer, optional, snakeRecord, text, type Value } from "./fields.ts";

/** How a new user is led, and whom the application names: the configuration's "app_config". */
export type AppConfigModel = Value<typeof readAppConfigModel>;
export type IntroType = (typeof introTypes)[number];

const introTypes = [
  "nativeFullAndBottomSwipe",
  "nativeFullSwipe",
  "nativeBottomSwipe",
  "nativeBottomNoSwipe",
] as const;

/** Given by its position. */
const introType: Field<IntroType> = (json, place) =>
  introTypes[integer(1)(json, place)] ?? "nativeFullSwipe";

const screenFlow = snakeRecord({
  introType,
  enableFirstPermission: bool(true),
  enableInAppPermission: bool(true),
  /** Whether a new user is asked for the language. */
  showLanguage: bool(true),
  /** Whether a new user is shown what the application can do. */
  showIntro: bool(true),
  /** On which openings of a PDF the user may be asked to make this the default application. */
  typeDefaultPermission: integer(1),
});

const notificationItem = snakeRecord({
  title: text(""),
  content: text(""),
  enableNotification: bool(false),
  delayInSecond: integer(0),
  triggerInterval: integer(0),
});

export const readAppConfigModel = snakeRecord({
  screenFlow,
  notificationConfig: snakeRecord({
    recent: optional(notificationItem),
    after5min: optional(notificationItem),
    after30min: optional(notificationItem),
  }),
  isForceUpdate: bool(true),
  enableReRender: bool(true),
  optimizeLanguage: bool(false),
  urlPolicy: text("/policy"),
  /** Who gets the users' feedback. */
  email: text(""),
});
