// A name that holds more than a name, such as "id,password", would have the database's service read or write something
// else than the rules of the doors have judged. So every name is looked at before a request is built.
import { DoorRefusedError } from '../../connection/errors'
import type { Where } from '../../rest/client'
import { intercepted } from '../../rest/intercept'

const NAME = /^[A-Za-z_]\w*$/
/** Also a column of an embed (`tags.label`), or a path into a JSON column (`settings->>kind`). */
const PATH = /^[A-Za-z_]\w*(?:\.[A-Za-z_]\w*)*(?:->>?[\w -]+)*$/
/** The service takes these for settings of the request. A filter by such a column would narrow nothing. */
const SETTING = /(?:^|\.)(?:select|order|limit|offset|columns|on_conflict|and|or|not)$/

const refuse = (door: string, column: string, reason = 'is not a column name') => {
  throw new DoorRefusedError(door, `column ${column} ${reason}`)
}

export function assertColumns(door: string, columns: readonly string[]): void {
  for (const column of columns) if (!NAME.test(column)) refuse(door, column)
}

export function assertColumnPath(door: string, column: string): void {
  if (!PATH.test(column)) refuse(door, column)
}

const FILTERS = [
  'eq',
  'neq',
  'gt',
  'gte',
  'lt',
  'lte',
  'like',
  'ilike',
  'is',
  'in',
  'contains',
  'containedBy',
  'overlaps',
  'textSearch',
  'match',
  'filter',
  'or',
  'not',
]

export const isFilter = (method: string) => FILTERS.includes(method)

function columnsFilteredBy(method: string, [first]: readonly unknown[]): string[] {
  if (!isFilter(method) || method === 'or') return []
  const columns = method === 'match' ? Object.keys(first ?? {}) : [String(first ?? '')]
  // A filter without a column narrows nothing, which is for the door to judge.
  return columns.filter((column) => column.trim() !== '')
}

/** A caller's `where` for the door that runs it. It may filter by columns and by nothing else. */
export function columnWhere<Row>(door: string, where: Where<Row>): Where {
  return (request) =>
    (where as unknown as Where)(
      intercepted(request, (method, args, run) => {
        for (const column of columnsFilteredBy(method, args)) {
          assertColumnPath(door, column)
          if (SETTING.test(column)) refuse(door, column, 'cannot be filtered by')
        }
        return run(args)
      }),
    )
}
