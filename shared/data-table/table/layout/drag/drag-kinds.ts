import { fieldOf } from '@quendal/kit/unknown-value'

/** Of the drags that move columns. Any other is one of a row. */
export const COLUMN_DRAG_KINDS = ['column-header', 'column-manager'] as const
type ColumnDragKind = (typeof COLUMN_DRAG_KINDS)[number]

interface DragPart {
  readonly data: { readonly current?: unknown }
}

/** The column that is dragged, or lies beneath, in a drag of that kind. */
export function draggedColumn(part: DragPart | null | undefined, kind: ColumnDragKind): string | undefined {
  const data = part?.data.current
  const id = fieldOf(data, 'columnId')
  return fieldOf(data, 'orvekDragKind') === kind && typeof id === 'string' ? id : undefined
}
