// Changes of a checklist's rows that last as long as its view.
import { type ChecklistItem, slugOf } from './checklist'

type Items = readonly ChecklistItem[]

/** The list with the row replaced by whatever `change` makes of it: no row, one or several. */
const replaceRow = (items: Items, id: string, change: (item: ChecklistItem) => Items): Items =>
  items.flatMap((item) =>
    item.id === id ? change(item) : [{ ...item, children: replaceRow(item.children, id, change) }],
  )

export const renameRow = (items: Items, id: string, title: string): Items =>
  replaceRow(items, id, (item) => [{ ...item, title }])

interface NewRow {
  readonly title: string
  readonly isSubtask: boolean
  /** The row that it goes beside or, as a subtask, below. */
  readonly anchorId: string
  readonly place: 'above' | 'below' | 'inside'
}

export function addRow(items: Items, { title, isSubtask, anchorId, place }: NewRow, now = Date.now()): Items {
  const row: ChecklistItem = {
    id: `task-${now}-${slugOf(title)}`,
    title,
    type: isSubtask ? 'subtask' : 'task',
    children: [],
  }
  return replaceRow(items, anchorId, (anchor) => {
    if (place === 'inside' && isSubtask) return [{ ...anchor, children: [...anchor.children, row] }]
    return place === 'above' ? [row, anchor] : [anchor, row]
  })
}
