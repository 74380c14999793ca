export { PdfViewerPlatform } from "./renderer/client.ts";
export type { DocumentToOpen, PageRequest, TileRequest } from "./renderer/messages.ts";
