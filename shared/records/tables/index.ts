export {
  copiesUnderWayOf,
  type ProgressCounter,
  type TableCopyProgress,
  type TableCopyResult,
  tableCopyProgressOf,
  tableCopyResultOf,
} from './copy'
export { type TableMove, type TableMoveFacts, tableMoveFactsOf } from './move'
export {
  isSystemTable,
  TABLE_SECTIONS,
  type TableSection,
  tableCatalogue,
  tableLaneOf,
  tableLaneOf as tableSection,
} from './sections'
