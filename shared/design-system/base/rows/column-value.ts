import { ownValue } from '@quendal/kit/own-value'

export interface ColumnAccessor<Row> {
  readonly accessorKey?: string
  accessorFn?(row: Row): unknown
}

export const hasValue = <Row>({ accessorFn, accessorKey }: ColumnAccessor<Row>): boolean =>
  accessorFn !== undefined || accessorKey !== undefined

export function valueIn<Row>(column: ColumnAccessor<Row>, row: Row): unknown {
  if (column.accessorFn) return column.accessorFn(row)
  return ownValue(row as Readonly<Record<string, unknown>>, column.accessorKey)
}
