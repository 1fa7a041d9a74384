import type { TableColumn } from './column'
import { columnId } from './read-column'

/** A yes or no that a person sets on rows, and that the table draws as a mark. */
export type ColumnMarker = 'favorite' | 'pinned'

interface MarkerWords {
  readonly label: string
  readonly lowerLabel: string
  readonly onlyLabel: string
  readonly notLabel: string
}

export const MARKER_WORDS: Readonly<Record<ColumnMarker, MarkerWords>> = {
  favorite: {
    label: 'Favorite',
    lowerLabel: 'favorite',
    onlyLabel: 'Favorites only',
    notLabel: 'Not favorite',
  },
  pinned: { label: 'Pinned', lowerLabel: 'pinned', onlyLabel: 'Pinned only', notLabel: 'Not pinned' },
}

const MARKER_IDS: ReadonlyMap<string, ColumnMarker> = new Map([
  ['favorite', 'favorite'],
  ['is_favorite', 'favorite'],
  ['isFavorite', 'favorite'],
  ['pinned', 'pinned'],
  ['is_pinned', 'pinned'],
  ['isPinned', 'pinned'],
])

const allowsYesOrNo = (word: unknown) => word === undefined || word === 'auto' || word === 'boolean'

/** The mark that the column is known by its name to hold, unless it draws or describes something else. */
export function columnMarker<Row>(column: TableColumn<Row>): ColumnMarker | undefined {
  const { cell, switch: ownSwitch, customActions, format, filter } = column
  if (cell || ownSwitch || customActions || !allowsYesOrNo(format?.id) || !allowsYesOrNo(filter || undefined)) {
    return undefined
  }
  return MARKER_IDS.get(column.accessorKey ?? columnId(column))
}
