export { analytics } from "./analytics/client.ts";
export { type AppUpdate, appStore } from "./app-store/client.ts";
export { type AssistantOptions, assistant } from "./assistant/client.ts";
export { AssistantError, type AssistantFailure } from "./assistant/messages.ts";
export { type AttributionOptions, attribution, type Revenue } from "./attribution/client.ts";
export { crashReports } from "./crash-reports/client.ts";
export { DefaultAppChecker } from "./default-app/client.ts";
export { installation } from "./default-app/installation.ts";
export { pickScreenColor } from "./eye-dropper/client.ts";
export { type FileData, files, type WalkOptions } from "./files/client.ts";
export {
  documentsPath,
  downloadPath,
  FileError,
  type FileErrorCode,
  type FileInfo,
  type OwnPath,
  picturesPath,
  sharedPath,
  storagePath,
  temporaryPath,
} from "./files/messages.ts";
export { readable } from "./files/stray-bytes.ts";
export { letterSources } from "./fonts/client.ts";
export { canDraw } from "./fonts/draw-letters.ts";
export { keyboard } from "./keyboard/client.ts";
export { takeLaunchFile, takeShortcut } from "./launch/client.ts";
export { notifications } from "./notifications/client.ts";
export { office } from "./office/client.ts";
export { OfficeError, type OfficeFailure } from "./office/messages.ts";
export { orientation } from "./orientation/client.ts";
export { copyPicture, type PictureChoice, pickPictures } from "./pictures/client.ts";
export { keepTouches, movementsOf, whenHeld } from "./pointers/client.ts";
export { commonSettings, openingTimes, settings, snapshots } from "./preferences/client.ts";
export type { ListChange } from "./preferences/messages.ts";
export { printing } from "./print/client.ts";
export { push } from "./push/client.ts";
export { Queue } from "./queue.ts";
export { type RecordedCall, recordedCalls } from "./recorded-calls.ts";
export { remoteConfiguration } from "./remote-configuration/client.ts";
export { type DocumentSource, PdfViewerPlatform } from "./renderer/client.ts";
export type { PageRequest, PictureRequest, TileRequest } from "./renderer/messages.ts";
export { enter, NoKeyError } from "./session/client.ts";
export {
  type CallOptions,
  type LiveWorker,
  TaskError,
  WorkerDied,
} from "./tasks/live-worker.ts";
export type { TaskContext, Tasks } from "./tasks/messages.ts";
export { serveTasks } from "./tasks/serve-tasks.ts";
export { TaskQueue, type TurnOptions } from "./tasks/task-queue.ts";
export { setTaskScript, startTaskWorker, TaskRunner } from "./tasks/task-runner.ts";
export { WatchedWorker } from "./tasks/watched-worker.ts";
export { trackpad } from "./trackpad/client.ts";
