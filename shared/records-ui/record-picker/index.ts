// Choosing a table, and reading its records wherever it lives. The picker itself is loaded through its own file.
export { RECORDS_NOT_CONNECTED, type TableRead, useDataHomeTables } from './home-tables'
export { TableChooser, type TableChooserProps } from './table-chooser'
export {
  type HomeTable,
  isChoiceList,
  sharedNameDetails,
  type TableEntry,
  tableEntries,
  tableSectionOf,
} from './table-entries'
export { TableRecordsScope, type TableRecordsScopeProps } from './table-records-scope'
