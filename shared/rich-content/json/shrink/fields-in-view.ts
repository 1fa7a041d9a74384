import { cachedCollator } from '@quendal/kit/format'
import type { FieldEntry } from './fields'

export type FieldSort = 'size' | 'type' | 'path'

export interface FieldsView {
  readonly sort: FieldSort
  readonly direction: 'desc' | 'asc'
  readonly type: 'all' | FieldEntry['type']
  readonly minSize: number
  readonly search: string
}

export const FIRST_VIEW: FieldsView = { sort: 'size', direction: 'desc', type: 'all', minSize: 0, search: '' }

/** A press on the key that sorts already turns the order around. */
export const sortedBy = (view: FieldsView, sort: FieldSort): FieldsView => ({
  ...view,
  sort,
  direction: view.sort === sort && view.direction === 'desc' ? 'asc' : 'desc',
})

export function fieldsInView(fields: readonly FieldEntry[], view: FieldsView): FieldEntry[] {
  const { sort, direction, type, minSize, search } = view
  const find = search.trim().toLowerCase()
  const found = fields.filter(
    (field) =>
      (type === 'all' || field.type === type) &&
      field.charCount >= minSize &&
      (find === '' || field.keyName.toLowerCase().includes(find) || field.pathStr.toLowerCase().includes(find)),
  )
  const { compare } = cachedCollator()
  const compared = {
    size: (one: FieldEntry, other: FieldEntry) => one.charCount - other.charCount,
    type: (one: FieldEntry, other: FieldEntry) => compare(one.type, other.type),
    path: (one: FieldEntry, other: FieldEntry) => compare(one.pathStr, other.pathStr),
  }[sort]
  const way = direction === 'desc' ? -1 : 1
  return found.sort((one, other) => way * compared(one, other))
}
