/*
 * Sorts and filters fields for the chosen view, in generators that can pause between slices of
 * work. The sorted list is meant to be the input of the search, which keeps the order it gets, so
 * that a new search text needs no new sort. Neither changes the array it is given.
 */
import { foldAccents } from '@quendal/kit/fold-accents'
import { cachedCollator } from '@quendal/kit/format'
import type { Slices } from '../../source/json-text/format'
import type { FieldEntry } from './fields'
import { sortInSlices } from './sort-in-slices'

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

const FIELDS_OF_A_SLICE = 5000

interface FieldOrder extends Pick<FieldsView, 'sort' | 'direction'> {
  readonly fields: readonly FieldEntry[]
}

interface FieldSearch extends Pick<FieldsView, 'type' | 'minSize' | 'search'> {
  readonly fields: readonly FieldEntry[]
}

/** `fields` come with the largest first. Sorting takes longest, so that a search does without it. */
export function* sortFields({ fields, sort, direction }: FieldOrder): Slices<readonly FieldEntry[]> {
  // Returns the very same array, so this order is only as good as the caller's.
  if (sort === 'size' && direction === 'desc') return fields
  const { compare } = cachedCollator()
  const compared = {
    size: (one: FieldEntry, other: FieldEntry) => one.charCount - other.charCount,
    type: (one: FieldEntry, other: FieldEntry) => compare(one.type, other.type),
    path: (one: FieldEntry, other: FieldEntry) => compare(one.pathStr, other.pathStr),
  }[sort]
  // For sizes 10 and 40 the comparison gives -30; descending turns it into 30, which puts 40
  // first.
  const way = direction === 'desc' ? -1 : 1
  return yield* sortInSlices(fields, (one, other) => way * compared(one, other))
}

export function* findInFields({ fields, type, minSize, search }: FieldSearch): Slices<readonly FieldEntry[]> {
  // Folded once here, as each field's name and path are folded for the comparison. A blank search
  // lets every field pass this test.
  const find = foldAccents(search.trim())
  const isFound = (field: FieldEntry) =>
    (type === 'all' || field.type === type) &&
    field.charCount >= minSize &&
    (find === '' || foldAccents(field.keyName).includes(find) || foldAccents(field.pathStr).includes(find))
  const found: FieldEntry[] = []
  // Pauses after each slice: 12,000 fields take three.
  for (let at = 0; at < fields.length; at += FIELDS_OF_A_SLICE) {
    for (const field of fields.slice(at, at + FIELDS_OF_A_SLICE)) if (isFound(field)) found.push(field)
    yield
  }
  return found
}
