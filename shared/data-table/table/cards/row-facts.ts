import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { cellValue, columnId, hasAccessor } from '@quendal/data-table/rules/columns/read-column'
import { isBlankText, isEmptyValue } from '@quendal/data-table/rules/values/empty-value'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isValidElement, type ReactNode } from 'react'

/** Elements that show nothing of their own. */
const PLAIN_TAGS = ['span', 'div', 'p', 'b', 'strong', 'em', 'i', 'small']

function drawsNothing(node: ReactNode): boolean {
  if (node === null || node === undefined || typeof node === 'boolean' || isBlankText(node)) return true
  if (Array.isArray(node)) return node.every(drawsNothing)
  if (!isValidElement<{ children?: ReactNode }>(node)) return false
  const { children } = node.props
  // What a component draws without children is its own affair.
  return children === undefined ? PLAIN_TAGS.includes(String(node.type)) : drawsNothing(children)
}

/** Whether the column has nothing to say about the row. */
export function isCellEmpty<Row>(column: TableColumn<Row>, row: Row, index = 0): boolean {
  if (column.cell) {
    // Where it fails, the cell says so.
    const drawn = nullIfThrown(() => ({ node: column.cell?.(row, index) }))
    return drawn !== null && drawsNothing(drawn.node)
  }
  if (!hasAccessor(column)) return false
  return isEmptyValue(cellValue(row, column))
}

export const cardColumns = <Row>(
  columns: readonly TableColumn<Row>[],
  hiddenIds: Iterable<string> = [],
): readonly TableColumn<Row>[] => {
  const hidden = new Set(hiddenIds)
  return columns.filter(
    (column) => !column.hidden && !column.mobileHidden && !column.customActions && !hidden.has(columnId(column)),
  )
}
