// Writes spreadsheet files. Records and exports use it.

export {
  LONGEST_CELL_TEXT,
  LONGEST_SHEET_NAME,
  type SheetCell,
  type WorkbookCell,
  type WorkbookSheet,
  type WorkbookSpec,
  withoutForbiddenSigns,
} from './sheets'
export { writeWorkbookBytes } from './write'
