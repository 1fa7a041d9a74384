export { type EmptyStateSpec, ListEmptyState, ListFrontDoorCard } from './list-empty-state'
export { MAC_TABLE_ATTR, ROW_HEIGHT_BY_DENSITY, type RowDensity, TABLE_PART_ATTRS } from './list-tokens'
export {
  Table,
  TableBody,
  TableCaption,
  TableCell,
  type TableCellProps,
  TableFooter,
  TableHead,
  TableHeader,
  type TableHeadProps,
  type TableProps,
  TableRow,
  type TableSize,
  useTableSize,
} from './table'
