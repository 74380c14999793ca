export type { PdfAnnotationFlags } from "./annotations/annotation-flags.ts";
export type { PdfLineCaptionType } from "./annotations/painting/line.ts";
export type { PdfLineEndingStyle } from "./annotations/painting/line-endings.ts";
export {
  type MarkShape,
  type PdfTextMarkupAnnotationType,
  shapeMark,
} from "./annotations/painting/mark-shapes.ts";
export {
  type NoteIcon,
  noteIcons,
  noteLineWidth,
  type PdfPopupIcon,
} from "./annotations/painting/note-icons.ts";
export type { PdfAnnotation } from "./annotations/pdf-annotation.ts";
export type { PdfAnnotationBorder, PdfBorderStyle } from "./annotations/pdf-annotation-border.ts";
export type { PdfAnnotationCollection } from "./annotations/pdf-annotation-collection.ts";
export type { PdfAppearance, PdfAppearanceLook } from "./annotations/pdf-appearance.ts";
export { PdfLineAnnotation, type PdfLineIntent } from "./annotations/pdf-line-annotation.ts";
export {
  PdfDocumentLinkAnnotation,
  PdfTextWebLink,
  PdfUriAnnotation,
} from "./annotations/pdf-link-annotations.ts";
export {
  PdfPopupAnnotation,
  type PdfPopupAnnotationOptions,
} from "./annotations/pdf-popup-annotation.ts";
export {
  PdfEllipseAnnotation,
  PdfPolygonAnnotation,
  PdfRectangleAnnotation,
} from "./annotations/pdf-shape-annotations.ts";
export { PdfStampAnnotation } from "./annotations/pdf-stamp-annotation.ts";
export {
  PdfTextMarkupAnnotation,
  type PdfTextMarkupAnnotationOptions,
} from "./annotations/pdf-text-markup-annotation.ts";
export { equalBytes } from "./bytes.ts";
export type { PdfCompressionLevel } from "./compression/pdf-compression-level.ts";
export type { PdfFileSource } from "./document/file-parts.ts";
export { findPasswordNeed, needsPassword } from "./document/password-need.ts";
export type { PdfBookmark, PdfBookmarkBase } from "./document/pdf-bookmark.ts";
export { PdfDestination, type PdfDestinationMode } from "./document/pdf-destination.ts";
export { PdfDocument, type PdfDocumentOptions } from "./document/pdf-document.ts";
export type { PdfDocumentInformation } from "./document/pdf-document-information.ts";
export type { PdfFileStructure, PdfVersion } from "./document/pdf-file-structure.ts";
export { readMetadata, type XmpMetadata } from "./document/xmp-metadata.ts";
export { PdfArgumentError, type PdfErrorCode } from "./errors.ts";
export type { PdfCjkFontFamily } from "./fonts/cjk-font-metrics.ts";
export { PdfCjkStandardFont } from "./fonts/cjk-standard-font.ts";
export type {
  PdfFallbackFonts,
  PdfLetterSources,
  PdfLetterStyle,
} from "./fonts/fallback-fonts.ts";
export type { PdfFont, PdfFontStyle, PdfFontStyleOptions } from "./fonts/font.ts";
export { PdfFontStack } from "./fonts/font-stack.ts";
export type { PdfDrawnLetters, PdfLetterPicture } from "./fonts/picture-font.ts";
export { PdfStandardFont } from "./fonts/standard-font.ts";
export type { PdfFontFamily } from "./fonts/standard-font-metrics.ts";
export {
  PdfStringFormat,
  type PdfStringFormatOptions,
  type PdfTextAlignment,
  type PdfVerticalAlignment,
} from "./fonts/string-format.ts";
export { PdfTrueTypeFont } from "./fonts/truetype/true-type-font.ts";
export type { PdfCheckBoxStyle } from "./forms/check-sign.ts";
export {
  fillCells,
  limitText,
  type PdfFieldOption,
  switchButtons,
} from "./forms/field-rules.ts";
export type { PdfFieldStyle } from "./forms/field-style.ts";
export { PdfButtonField } from "./forms/pdf-button-field.ts";
export { PdfCheckBoxField, type PdfCheckBoxItem } from "./forms/pdf-check-box-field.ts";
export type { PdfField } from "./forms/pdf-field.ts";
export type { PdfFieldItem } from "./forms/pdf-field-item.ts";
export type { PdfForm } from "./forms/pdf-form.ts";
export type { PdfFormFieldCollection } from "./forms/pdf-form-field-collection.ts";
export { PdfComboBoxField, PdfListBoxField } from "./forms/pdf-list-field.ts";
export {
  PdfRadioButtonListField,
  type PdfRadioButtonListItem,
} from "./forms/pdf-radio-button-list-field.ts";
export { PdfSignatureField } from "./forms/pdf-signature-field.ts";
export { PdfTextBoxField } from "./forms/pdf-text-box-field.ts";
export { exportFormData, importFormData } from "./forms/xfdf.ts";
export {
  PdfPoint,
  PdfRectangle,
  PdfSize,
  PdfTransformationMatrix,
  turnBox,
} from "./geometry.ts";
export type { PdfTextOptions } from "./graphics/draw-string.ts";
export { PdfBitmap } from "./graphics/images/pdf-bitmap.ts";
export type { PdfPixels } from "./graphics/images/pixel-image.ts";
export { type PdfBrush, PdfBrushes, PdfSolidBrush } from "./graphics/pdf-brush.ts";
export { PdfColor } from "./graphics/pdf-color.ts";
export type { PdfGraphics, PdfShapeTools } from "./graphics/pdf-graphics.ts";
export type { PdfGraphicsState } from "./graphics/pdf-graphics-state.ts";
export { type PdfFillMode, PdfPath } from "./graphics/pdf-path.ts";
export { type PdfDashStyle, PdfPen, type PdfPenOptions } from "./graphics/pdf-pen.ts";
export { PdfTemplate } from "./graphics/pdf-template.ts";
export type { PdfBlendMode } from "./graphics/pdf-transparency.ts";
export { commonFontSizes, fitFontSize } from "./lettering/font-size.ts";
export { maxCells } from "./limits.ts";
export type { PdfPageCopyOptions } from "./pages/page-copy.ts";
export type { PdfPage } from "./pages/pdf-page.ts";
export type { PdfDocumentPages, PdfPageCollection } from "./pages/pdf-page-collection.ts";
export type { PdfPageLayer } from "./pages/pdf-page-layer.ts";
export type { PdfPageLayerCollection } from "./pages/pdf-page-layer-collection.ts";
export {
  PdfMargins,
  type PdfPageOrientation,
  type PdfPageRotateAngle,
  PdfPageSettings,
  toDegrees,
} from "./pages/pdf-page-settings.ts";
export type { PdfSection } from "./pages/pdf-section.ts";
export type { PdfSectionCollection } from "./pages/pdf-section-collection.ts";
export type { PdfEncryptionOptions } from "./security/pdf-encryptor.ts";
export type { PdfPermissions, PdfPermissionsFlags } from "./security/pdf-permissions.ts";
export type { PdfSecurity } from "./security/pdf-security.ts";
export {
  findInPageText,
  type PageText,
  type TextSearchOption,
  unspacedWriting,
} from "./text/page-text.ts";
export { type MatchedItem, PdfTextExtractor } from "./text/pdf-text-extractor.ts";
export { toPlainText } from "./text/plain-text.ts";
export type { TextGlyph, TextLine, TextWord } from "./text/text-lines.ts";
