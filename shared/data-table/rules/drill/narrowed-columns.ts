import { cellText } from '@quendal/design-system/rows/cell-text'
import { splitGrain } from './dimensions'
import type { Places } from './measures'
import type { DrillQuestion } from './question'
import type { RowValues } from './row-values'

/** Columns that would say the same in every row of a group that is shown: its own value, and what follows from it. */
export function constantColumns(
  values: RowValues,
  places: Places,
  keys: readonly string[],
  { where }: Pick<DrillQuestion, 'where'>,
  focusKeys: readonly string[],
): readonly string[] {
  const told = new Set([...where.map(({ dim }) => splitGrain(dim).key), ...focusKeys])
  const textAt = (key: string, place: number | undefined) => cellText(values.cells(key)[place ?? 0]).trim()
  const isConstant = (key: string) => {
    const first = textAt(key, places[0])
    return places.length > 1 && places.every((place) => textAt(key, place) === first)
  }
  return keys.filter((key) => told.has(key) || isConstant(key))
}
