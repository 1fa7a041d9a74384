import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnLabel, hasAccessor } from '@quendal/data-table/rules/columns/read-column'

export const NO_GROUPING = '__orvek_no_grouping__'

const MOST_FURTHER_LEVELS = 2
const NONE_LABELS = ['No sub-groups', 'No third level']

interface LevelChoice {
  readonly name: string
  readonly value: string
  readonly options: readonly { readonly value: string; readonly label: string }[]
  /** The further columns that a choice leads to. */
  choose(value: string): readonly string[]
}

export const groupableColumns = <Row>(columns: readonly TableColumn<Row>[]) =>
  columns
    .filter((column) => hasAccessor(column) && !column.customActions)
    .map((column) => ({ value: columnId(column), label: columnLabel(column) }))

/** One choice for each level below the first: the next one only once that above it is made. */
export function levelChoices(
  columns: readonly { readonly value: string; readonly label: string }[],
  first: string,
  then: readonly string[],
): readonly LevelChoice[] {
  const chosen = then.slice(0, MOST_FURTHER_LEVELS)
  return Array.from({ length: Math.min(MOST_FURTHER_LEVELS, chosen.length + 1) }, (_, level) => {
    const others = [first, ...chosen.filter((_id, at) => at !== level)]
    const free = columns.filter(({ value }) => !others.includes(value))
    return {
      name: `Then group rows by a column (level ${level + 2})`,
      value: chosen[level] ?? NO_GROUPING,
      options: [
        { value: NO_GROUPING, label: NONE_LABELS[level] ?? '' },
        ...free.map(({ value, label }) => ({ value, label: `Then by ${label}` })),
      ],
      choose: (value) => (value === NO_GROUPING ? chosen.slice(0, level) : chosen.toSpliced(level, 1, value)),
    }
  })
}
