// An applet's list options in the words of the entity functions.
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { EntityFilterLeaf, EntityListQuery } from '../types'
import type { ListOptions, WhereCondition } from './contract'

/**
 * Without knowledge of the columns, no key gets the `custom.` prefix.
 */
const NO_CUSTOM_COLUMNS: ReadonlySet<string> = new Set()

/** An organization's own column may have the key of a built-in one, so it is named apart. */
const doorColumn = (key: string, custom: ReadonlySet<string>) => (custom.has(key) ? `custom.${key}` : key)

/**
 * Negation travels as a flag on the positive operator: `not_in` becomes `in` with `negated: true`,
 * and the flag is left out when it does not apply.
 */
export function toEntityFilterLeaf(condition: WhereCondition, custom = NO_CUSTOM_COLUMNS): EntityFilterLeaf {
  const { op, value } = condition
  const column = doorColumn(condition.column, custom)
  const not = (negated: boolean) => (negated ? { negated } : {})
  if (op === 'in' || op === 'not_in') {
    return { column, op: 'in', values: Array.isArray(value) ? value : [], ...not(op === 'not_in') }
  }
  if (op === 'empty') return { column, op, ...not(value === false) }
  // Loose equality catches null and undefined but leaves 0, an empty string and false as values to
  // compare.
  if ((op === 'eq' || op === 'neq') && value == null) return { column, op: 'empty', ...not(op === 'neq') }
  return { column, op, value }
}

/**
 * Options that ask for nothing are left out altogether, not sent as undefined, so an untouched
 * list yields `{}`.
 */
export function toEntityListQuery(options: ListOptions, custom = NO_CUSTOM_COLUMNS): Omit<EntityListQuery, 'token'> {
  const { where, sort, pageSize, org, lane } = options
  const scope = { ...(lane && { kind: lane }), ...(org && org !== 'all' && { organization_id: org }) }
  const search = options.search?.trim()
  // A missing direction, or one that is not `desc`, sorts ascending; nulls come last both ways.
  const order = sort?.map(({ column, direction }) => ({
    column: doorColumn(column, custom),
    dir: direction === 'desc' ? direction : ('asc' as const),
    nulls: 'last' as const,
  }))
  return {
    ...(Object.keys(scope).length > 0 && { scope }),
    ...(where?.length && { filter: { all: where.map((condition) => toEntityFilterLeaf(condition, custom)) } }),
    ...(search && { search }),
    ...(order?.length && { sort: order }),
    ...(isFiniteNumber(pageSize) && { pageSize: Math.max(1, Math.trunc(pageSize)) }),
    ...(options.archived === true && { archived: 'archived' }),
  }
}
