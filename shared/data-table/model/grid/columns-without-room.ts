import type { CellRect } from '@quendal/data-table/rules/cells/cell-patch'
import { sideBySide } from '@quendal/kit/text-direction'
import type { CellGridOptions } from './cell-grid-options'

/**
 * A narrow window leaves columns out of the grid, which then neither are copied nor take what is pasted. Says so of those that
 * lie among the cells, and of all where the cells reach over the whole width.
 */
export function columnsWithoutRoom(
  { places, wantedColumnIds = [], labelOf }: CellGridOptions,
  { left, right }: CellRect,
  what: string,
): string | undefined {
  const { columnIds } = places
  const [first = '', last = ''] = [columnIds[left], columnIds[right]]
  if (first === last) return undefined
  const isWhole = left === 0 && right === columnIds.length - 1
  const among = isWhole
    ? wantedColumnIds
    : wantedColumnIds.slice(wantedColumnIds.indexOf(first), wantedColumnIds.indexOf(last))
  const missing = among.filter((id) => !columnIds.includes(id))
  if (missing.length === 0) return undefined
  return `${what}, since the window has no room: ${sideBySide(missing.map(labelOf), ', ')}.`
}
