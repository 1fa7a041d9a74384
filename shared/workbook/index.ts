// Reads and writes spreadsheet and zip files. Records and exports use it. Each library is loaded on first use.

export { loadSheetJs, type ReadWorkbook, readWorkbookBytes, type SheetView } from './read'
export {
  type CellRange,
  fittingCell,
  LONGEST_CELL_TEXT,
  LONGEST_SHEET_NAME,
  type SheetCell,
  type WorkbookCell,
  type WorkbookSheet,
  type WorkbookSpec,
  withoutForbiddenSigns,
} from './sheets'
export { writeWorkbookBytes } from './write'
export { buildZip, loadZipLibrary, readZip, type ZipContent, type ZipEntry, type ZipEntryView } from './zip'
