// How content leaves the application as a file or a copy. Stored code knows it as `@quendal/brivel/operate`; the
// application itself imports the one module that it needs.

export { FileSpreadsheetGlyph as FileSpreadsheetIcon } from '@quendal/icons/glyphs'
export { delimitedFromColumns, delimitedFromRecords } from '@quendal/kit/delimited-text'
export { type ExportFile, type ExportOptions, exportContent } from './formats/export-content'
export type { EngineOptions, ExportEngine, ExportFormat, ExportNotice } from './formats/export-format'
export { exportText } from './formats/export-text'
export { EXPORT_FORMATS } from './formats/format-table'
export {
  loadMarkdownHtmlEngine,
  loadMarkdownToCopyHtml,
  markdownPlainText,
  richHtmlEngine,
} from './formats/rich-html-engine'
export { saveToWorkspace } from './formats/save-to-workspace'
export { readPointer } from './json-pointer'
export {
  type ExportArtifact,
  SHEET_CELL_SUFFIX,
  type TransferColumn,
  type TransferDraft,
  type TransferLimits,
  type TransferOmission,
  type TransferPayload,
  type TransferProjection,
  type TransferRule,
  type TransferSnapshot,
} from './payload'
export { checkRegistrations } from './registrations'
export { applyProjection, captureSnapshot, draftFromSnapshot, freezeArtifact } from './snapshot'
export { TransferError } from './transfer-error'
export { type TransferJson, type TransferJsonOptions, toTransferJson } from './transfer-json'
