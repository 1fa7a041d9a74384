/*
 * Turns a request's sort into specs of a column key, a direction and a way to compare. Entries
 * keep the order they were written in, and no sort at all gives an empty list. The first entry
 * that cannot be used ends the work with a refusal, so there is no partial answer.
 */
import type { ListOptions } from '@quendal/data/entity'
import { success } from '@quendal/data/results'
import { isRelation, type RecordsResult } from '@quendal/data/types'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import { type ColumnFrame, findColumn, orderOf } from './columns'
import { noSuchColumn, quoted, wrongRequest } from './refusals'

export interface PortSortSpec {
  readonly field: string
  readonly direction: 'asc' | 'desc'
  readonly as: 'number' | 'date' | 'text'
}

/**
 * The undefined lets an entry leave its direction out; the loop below then takes asc.
 */
const DIRECTIONS = ['asc', 'desc', undefined]

const isEntry = (entry: unknown) => isRecord(entry) && DIRECTIONS.includes(fieldOf(entry, 'direction') as undefined)

export function sortSpecFor(
  sort: ListOptions['sort'] | null | undefined,
  { columns, fields }: ColumnFrame,
): RecordsResult<PortSortSpec[]> {
  const entries = sort ?? []
  if (!Array.isArray(entries) || !entries.every(isEntry)) {
    return wrongRequest('sort needs a list of columns, such as { column: "name", direction: "asc" }.')
  }
  const specs: PortSortSpec[] = []
  for (const { column: written, direction = 'asc' } of entries) {
    const column = findColumn(columns, written)
    const field = column && fields.get(column.key)
    if (!column || !field) return noSuchColumn(written)
    if (isRelation(field)) {
      return wrongRequest(
        `${quoted(column.label)} is a link, so the store cannot sort by it.`,
        "Sort the rows on the page by each link's label. Nothing was read.",
      )
    }
    // Values are compared as text where orderOf has no answer for the field.
    specs.push({ field: column.key, direction, as: orderOf(field) ?? 'text' })
  }
  return success(specs)
}
