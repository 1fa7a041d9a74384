// The addresses under which the platform shows an organization's own tables.
import { isUuid } from '@quendal/kit/format'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { parseJson } from '@quendal/kit/parse-json'
import { isPlainRecord, stringOrEmpty } from '@quendal/kit/unknown-value'

const ROOT = '/data/tables'
const PLAIN_VIEW = 'grid'
const QUERY_KEYS = ['group', 'from', 'filter', 'record']
const OPTION_KEYS = ['filter', 'label', 'viewId', 'as', 'record']

type RecordsFilter = Readonly<Record<string, unknown>>

interface RecordsLink {
  readonly tableId: string
  /** What the columns hold in the rows that are shown. */
  readonly filter?: RecordsFilter | null
  /** Where the person comes from. */
  readonly label?: string | null
  readonly viewId?: string | null
  readonly as?: 'list'
  /** Opened over the rows. */
  readonly record?: string | null
}

const isGiven = (value: unknown) => value !== null && value !== undefined

export function recordsLinkHref({ tableId, filter, label, viewId, as, record }: RecordsLink): string {
  const wanted = Object.entries(filter ?? {}).filter(([, value]) => isGiven(value))
  const group = as === 'list' ? undefined : wanted.findLast(([column]) => !column.startsWith('_'))?.[0]
  const named = viewId?.trim()
  const view = named ? (isUuid(named) ? named.toLowerCase() : named) : group !== undefined && 'kanban'
  const query = new URLSearchParams({
    ...(group !== undefined && { group }),
    ...(label?.trim() && { from: label.trim() }),
    ...(wanted.length > 0 && { filter: JSON.stringify(Object.fromEntries(wanted)) }),
    ...(record && { record }),
  }).toString()
  const path = [ROOT, encodeURIComponent(tableId), ...(view && view !== PLAIN_VIEW ? [encodeURIComponent(view)] : [])]
  return path.join('/') + (query && `?${query}`)
}

interface RecordsPlace {
  readonly tableId: string
  readonly view: string | null
  readonly dashboard: string | null
}

export function parseRecordsPath(path: string): RecordsPlace | null {
  const parts = nullIfThrown(() => path.split('/').filter(Boolean).map(decodeURIComponent))
  const [data, second, tableId, view = null, dashboard = null] = parts ?? []
  if (!parts || data !== 'data') return null
  if (second !== 'tables') return second && parts.length === 2 ? { tableId: second, view: null, dashboard: null } : null
  if (!tableId || parts.length > 5 || view === 'r' || (dashboard !== null && view !== 'dashboards')) return null
  return { tableId, view, dashboard }
}

const FILTER_SHAPE = "A records link's filter is {column: value}"

export const noSuchTableId = (id: unknown) => `"${String(id)}" is not the id of a table, so the link was not opened.`

/** What is wrong with the address of a table; nothing when it can be opened. */
export function recordsAddressProblem({ tableId }: RecordsPlace, query: URLSearchParams): string | undefined {
  if (!isUuid(tableId)) return noSuchTableId(tableId)
  const odd = [...query.keys()].filter((key) => !QUERY_KEYS.includes(key))
  if (odd.length > 0) return `A records link doesn't take ${odd.join(', ')}, so it was not opened.`
  const filter = query.get('filter')
  if (filter === null || isPlainRecord(parseJson(filter))) return undefined
  return `${FILTER_SHAPE} as JSON (e.g. {"status":"Booked"}), so the link was not opened.`
}

/** Reads what a page gave for a link to a table. `skipped` are keys that somebody else reads. */
export function readRecordsLinkOptions(
  tableId: string,
  options: Readonly<Record<string, unknown>>,
  skipped: readonly string[] = [],
): RecordsLink | { readonly error: string } {
  const odd = Object.keys(options).filter((key) => !OPTION_KEYS.includes(key) && !skipped.includes(key))
  if (odd.length > 0) return { error: `A records link doesn't take ${odd.join(', ')}, so it was not opened.` }
  const { filter, label, viewId, as, record } = options
  if (isGiven(filter) && !isPlainRecord(filter)) {
    return { error: `${FILTER_SHAPE} (e.g. { status: "Booked" }), so the link was not opened.` }
  }
  return {
    tableId,
    filter: isPlainRecord(filter) ? filter : null,
    label: stringOrEmpty(label) || null,
    viewId: stringOrEmpty(viewId) || null,
    record: stringOrEmpty(record) || null,
    ...(as === 'list' && { as }),
  }
}
