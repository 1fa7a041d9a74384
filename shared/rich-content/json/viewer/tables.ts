import { isRecord } from '@quendal/kit/unknown-value'
import { isExactNumber } from '../../source/json-text/format'

/** A list of records somewhere in a value. */
export interface JsonTable {
  /** "$" for the value itself, else as in "orders[2].lines". */
  readonly path: string
  readonly rows: readonly Record<string, unknown>[]
  readonly columns: readonly string[]
}

const MOST_TABLES = 8
const DEEPEST = 5
const MOST_NODES = 4000
const ITEMS_ENTERED = 3
const ITEMS_JUDGED = 50
const ROWS_FOR_COLUMNS = 500

/** A number that keeps its digits is an object to the engine alone. */
export const isJsonObject = (value: unknown): value is Record<string, unknown> =>
  isRecord(value) && !isExactNumber(value)

/** The value's own table first, then the larger before the smaller. */
export function findJsonTables(root: unknown): JsonTable[] {
  const tables: JsonTable[] = []
  let nodes = 0
  function visit(value: unknown, path: string, depth: number): void {
    if (tables.length === MOST_TABLES || ++nodes > MOST_NODES) return
    const isList = Array.isArray(value)
    if (!isList && !isJsonObject(value)) return
    const rows = isList ? recordsOfArray(value) : recordsOfKeyedMap(value)
    if (rows) tables.push({ path, rows, columns: columnsOf(rows) })
    if (depth === DEEPEST) return
    if (isList) {
      value.slice(0, ITEMS_ENTERED).forEach((item, index) => {
        visit(item, `${path}[${index}]`, depth + 1)
      })
      return
    }
    for (const key in value) {
      if (nodes > MOST_NODES || tables.length === MOST_TABLES) return
      visit(value[key], path === '$' ? key : `${path}.${key}`, depth + 1)
    }
  }
  visit(root, '$', 0)
  const cells = ({ rows, columns }: JsonTable) => rows.length * columns.length
  const rank = (table: JsonTable) => (table.path === '$' ? Number.POSITIVE_INFINITY : cells(table))
  return tables.toSorted((one, other) => (rank(one) === rank(other) ? 0 : rank(other) - rank(one)))
}

/** Four of five items are records; the others are dropped. */
function recordsOfArray(list: readonly unknown[]): Record<string, unknown>[] | undefined {
  const judged = list.slice(0, ITEMS_JUDGED)
  const needed = Math.max(1, Math.ceil(judged.length * 0.8))
  return judged.filter(isJsonObject).length >= needed ? list.filter(isJsonObject) : undefined
}

/** Records that stand under their names instead of in a list. */
function recordsOfKeyedMap(map: Record<string, unknown>): Record<string, unknown>[] | undefined {
  const entries = Object.entries(map)
  const [first] = entries
  if (!first || entries.length < 2 || !entries.every(([, value]) => isJsonObject(value))) return undefined
  const keys = Object.keys(first[1] as object)
  const looksAlike = ([, value]: [string, unknown]) =>
    keys.filter((key) => Object.hasOwn(value as object, key)).length * 2 >= keys.length
  if (keys.length === 0 || !entries.slice(0, ITEMS_JUDGED).every(looksAlike)) return undefined
  return entries.map(([key, value]) => ({ key, ...(value as object) }))
}

const columnsOf = (rows: readonly object[]) => [
  ...new Set(rows.slice(0, ROWS_FOR_COLUMNS).flatMap((row) => Object.keys(row))),
]
