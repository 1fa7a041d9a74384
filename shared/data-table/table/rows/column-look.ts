import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnMarker } from '@quendal/data-table/rules/columns/markers'
import { frozenLeftProperty } from '@quendal/data-table/table/measuring/use-table-fit'
import type { CSSProperties } from 'react'

export const isNarrowColumn = <Row>(column: TableColumn<Row>): boolean =>
  Boolean(column.compact || columnMarker(column))

/** Of a cell whose column may stay in view sideways. */
export function frozenCell(place: number, frozenCount: number, style?: CSSProperties) {
  if (place >= frozenCount) return { style }
  return {
    'data-orvek-frozen': '',
    'data-orvek-table-frozen-edge': place === frozenCount - 1 ? '' : undefined,
    style: { ...style, '--orvek-frozen-left': `var(${frozenLeftProperty(place)})` } as CSSProperties,
  }
}
