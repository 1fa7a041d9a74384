import { recordsOf, textOr } from '@quendal/data/stored-values'
import type { RecordsClient, RecordTable } from '@quendal/records'
import { type ImportFacts, stoppedImport } from '../import-runs'
import { numberedTableSlug, tableSlug } from '../table-declaration'

const DAY_MS = 86_400_000

const sameName = (name: unknown) => textOr(name, '').trim().toLowerCase()

/** Whether a table that was to have this name can be called so: where another one had it, there is a number behind it. */
function isNameFor(wanted: string, name: unknown): boolean {
  const [one, other] = [sameName(wanted), sameName(name)]
  return other.startsWith(one) && /^( \d+)?$/.test(other.slice(one.length))
}

interface MadeBefore {
  readonly tableId: string
  readonly name: string
  readonly keys: ReadonlySet<string>
  /** Part of the rows is in it, and their import can go on. */
  readonly isBegun: boolean
}

/** The slug with which this page last had a table made for some rows, by their digest. Its answer may have been lost. */
const triedSlugs = new Map<string, string>()

export const noteTry = ({ digest }: Pick<ImportFacts, 'digest'>, slug: string) => triedSlugs.set(digest, slug)

/**
 * The person's own table of that name that a former try has made within a day: part of these very rows is in it, or
 * this page had it made for them and it is empty. Any other may be that of an app, whose author would read the rows.
 * Nothing where that can't be told.
 */
export async function findTableJustMade(
  client: RecordsClient,
  tables: readonly RecordTable[],
  name: string,
  wantedKeys: readonly string[],
  rows: Omit<ImportFacts, 'tableId'>,
): Promise<MadeBefore | undefined> {
  const named = sameName(name) ? tables.filter((table) => !table.is_kernel && isNameFor(name, table.name)) : []
  if (named.length === 0) return undefined
  const triedSlug = triedSlugs.get(rows.digest)
  const triedId = triedSlug && tables.find(({ slug }) => slug === triedSlug)?.id

  const headers = await client.recordHeaders({ ids: named.map(({ id }) => id) })
  if (!headers.ok) return undefined
  const recent = recordsOf(headers.data)
    .map(({ id, mine, deleted_at, created_at }) => ({
      id: textOr(id, ''),
      isOwn: mine === true && !deleted_at,
      madeAt: Date.parse(textOr(created_at, '')),
    }))
    .filter(({ isOwn, madeAt }) => isOwn && Date.now() - madeAt <= DAY_MS)
    .sort((one, other) => other.madeAt - one.madeAt)
  if (recent.length === 0) return undefined

  const counts = await client.tableRowCounts({ table_ids: recent.map(({ id }) => id) })
  if (!counts.ok) return undefined
  const wanted = new Set(wantedKeys)
  for (const { id } of recent) {
    const stopped = await stoppedImport(client, { ...rows, tableId: id })
    if (!stopped.ok) return undefined
    const count = counts.data.find(({ table_id }) => table_id === id)?.visible_rows
    // A table that lacks only refused rows counts as full.
    const isBegun = stopped.data !== undefined && !stopped.data.arrangement.again
    if (!isBegun && (count !== 0 || id !== triedId)) continue
    const fields = await client.fields({ table_id: id, recordType: '*' })
    if (!fields.ok || !fields.data.every(({ key }) => wanted.has(key))) continue
    const keys = new Set(fields.data.map(({ key }) => key))
    // The rows that are in it already would have nothing in a column that comes only now.
    if (isBegun && keys.size < wanted.size) continue
    return { tableId: id, name: textOr(named.find((table) => table.id === id)?.name, name).trim(), keys, isBegun }
  }
  return undefined
}

/** The name, with a number when another table has it, or has a name that is stored alike; and how it is stored. */
export function freeTableName(
  wanted: string,
  tables: readonly Pick<RecordTable, 'name' | 'slug'>[],
): { readonly name: string; readonly slug: string } {
  const names = new Set(tables.map(({ name }) => sameName(name)))
  const slugs = new Set(tables.flatMap(({ name, slug }) => [slug, tableSlug(name ?? '')]))
  let free = { name: wanted, slug: tableSlug(wanted) }
  for (let number = 2; names.has(sameName(free.name)) || slugs.has(free.slug); number++) {
    free = { name: `${wanted} ${number}`, slug: numberedTableSlug(wanted, number) }
  }
  return free
}
