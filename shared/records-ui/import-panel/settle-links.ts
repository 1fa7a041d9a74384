// The names in linked columns: which records they mean, and what becomes of those that mean none or several.
import { type RecordsClient, type RecordsResult, success } from '@quendal/records'
import { normaliseName, relationNameIndex } from '../typed-values'
import { done, type ImportJob, type JobReport, type LinkColumn, type NameIndexes } from './import-job'
import { DEFAULT_LINK_CHOICES, type LinkChoices, linkSummary, namesInColumn } from './linked-names'
import type { ImportRow } from './plan'

/** Looks up the names in these columns. An index that is handed in is taken as it stands. */
export async function matchNames(
  client: RecordsClient,
  columns: readonly LinkColumn[],
  rows: readonly ImportRow[],
  known: NameIndexes = new Map(),
): Promise<RecordsResult<NameIndexes>> {
  const indexes = new Map<string, ReturnType<typeof relationNameIndex>>()
  for (const { header, field } of columns) {
    const before = known.get(header)
    if (before) {
      indexes.set(header, before)
      continue
    }
    const names = namesInColumn(header, field, rows)
    const matched = await client.relationNamesMatch({ table_id: field.relation_target ?? '', names })
    if (!matched.ok) return matched
    indexes.set(header, relationNameIndex(matched.data))
  }
  return success(indexes)
}

/** Combines and adds records as the person has chosen, and answers what the names mean then. */
export async function settleLinks(client: RecordsClient, job: ImportJob, report: JobReport): Promise<NameIndexes> {
  const { links, arranged } = job
  const chosen = ({ field }: LinkColumn) => job.linkChoices.get(field.key) ?? DEFAULT_LINK_CHOICES
  const adds = links.some((link) => chosen(link).unmatched === 'create' || chosen(link).ambiguous === 'merge')
  // Records may have come since the names were matched, also from a former try whose answer was lost. And a quick press
  // may come before all names are matched.
  let names = adds
    ? await done(matchNames(client, links, arranged.rows))
    : job.names.size < links.length
      ? await done(matchNames(client, links, arranged.rows, job.names))
      : job.names
  const summaries = (isChosen: (choices: LinkChoices) => boolean) =>
    links.flatMap((link) => {
      const index = names.get(link.header)
      return index && isChosen(chosen(link)) ? [linkSummary(link.header, link.field, arranged.rows, index)] : []
    })
  const matchAgain = async () => {
    names = await done(matchNames(client, links, arranged.rows))
    report.matched(names)
  }

  // Two columns may point at one table and hold the same name.
  const merged = new Set<string>()
  const doubles = summaries(({ ambiguous }) => ambiguous === 'merge').filter(({ ambiguous }) => ambiguous.length > 0)
  if (doubles.length > 0) {
    report.phase('linking')
    for (const { header, index, ambiguous } of doubles) {
      for (const { name } of ambiguous) {
        const key = normaliseName(name)
        // Others may have given the name to more records since the person has agreed to combine those that have it.
        const agreed = job.names.get(header)?.byName.get(key) ?? []
        const isAgreed = ({ id }: { readonly id: string }) => agreed.some((one) => one.id === id)
        const [winner, ...losers] = (index.byName.get(key) ?? []).filter(isAgreed)
        for (const loser of losers) {
          if (!winner || merged.has(loser.id)) continue
          merged.add(loser.id)
          const note = `Combined while importing ${job.sourceName || 'rows'}: both were called "${name}".`
          await done(client.migrateMerge({ winner_id: winner.id, loser_id: loser.id, note }))
        }
      }
    }
    await matchAgain()
  }

  const missing = new Map<string, { titleField: string; names: Map<string, string> }>()
  for (const { field, index, unmatched } of summaries(({ unmatched }) => unmatched === 'create')) {
    const { relation_target: table = '' } = field
    if (!table || !index.titleField || unmatched.length === 0) continue
    const ofTable = missing.get(table) ?? { titleField: index.titleField, names: new Map() }
    for (const { name } of unmatched) ofTable.names.set(name.toLowerCase(), name)
    missing.set(table, ofTable)
  }
  if (missing.size === 0) return names
  report.phase('linking')
  for (const [table_id, { titleField, names: wanted }] of missing) {
    const rows = [...wanted.values()].map((name) => ({ [titleField]: name }))
    await done(client.recordWriteMany({ table_id, rows }))
  }
  await matchAgain()
  return names
}
