export { rowsFromGrid, type SheetRows } from './grid'
export { type RecordSet, recordsWorkbook } from './workbook'
