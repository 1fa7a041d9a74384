import type { TableAlias } from '@quendal/applets/contract'
import type { DataPortSource } from '@quendal/data/entity'
import { nap } from '@quendal/kit/nap'
import type { RecordsClient } from '@quendal/records/client'
import { levelReaches } from '@quendal/records/values'

/** What a page can wait for before it draws its first names. */
export const SOURCES_BUDGET_MS = 1500
/** An applet with more sources than this names them by their aliases alone. */
const MOST_DETAILS = 24
const WORKERS = 4

async function levelOn(records: RecordsClient, tableId: string): Promise<unknown> {
  const page = await records.listKeyset({ table_id: tableId, limit: 1 })
  const [first] = page.ok ? page.data.rows : []
  if (!page.ok || first) return first?.level
  const levels = await records.myLevels({ ids: [tableId] })
  return levels.ok ? levels.data[0]?.level : undefined
}

async function detailOf(
  records: RecordsClient,
  plain: DataPortSource,
  { tableId, organizationId, label }: TableAlias,
): Promise<DataPortSource> {
  const [table, level] = await Promise.all([
    records.tableRead({ table_id: tableId, organization_id: organizationId }),
    levelOn(records, tableId),
  ])
  const canWrite = levelReaches(level, 'edit_content')
  return {
    ...plain,
    label: label || (table.ok && table.data?.name) || plain.alias,
    ...(level ? { canCreate: canWrite, canUpdate: canWrite } : {}),
  }
}

/** The sources by name. How they are called and what the person may do there is added as far as the time allows. */
export async function listSources(
  aliases: readonly (readonly [string, TableAlias])[],
  recordsOf: (source: TableAlias) => RecordsClient,
  budgetMs: number,
): Promise<DataPortSource[]> {
  const named = aliases.filter(
    ([alias, { tableId }]) =>
      alias !== tableId || !aliases.some(([other, source]) => other !== alias && source.tableId === tableId),
  )
  const listed: DataPortSource[] = named.map(([alias, { label }]) => ({ alias, label: label || alias, kind: 'table' }))
  if (named.length > MOST_DETAILS) return listed

  const isOver = new AbortController()
  const timeIsUp = nap(budgetMs, isOver.signal).catch(() => {})
  let isLate = false
  void timeIsUp.then(() => {
    isLate = true
  })
  const waiting = [...named.entries()]
  async function work(): Promise<void> {
    for (let next = waiting.shift(); next && !isLate; next = waiting.shift()) {
      const [index, [, source]] = next
      const plain = listed[index]
      if (!plain) continue
      const detail = await Promise.race([detailOf(recordsOf(source), plain, source), timeIsUp])
      if (detail) listed[index] = detail
    }
  }
  await Promise.all(Array.from({ length: WORKERS }, work))
  isOver.abort()
  return listed
}
