// What happens when a person presses "Import": choices, links and new fields first, then the rows.
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { type RecordsClient, type RecordsError, type RecordsResult, success, type TableField } from '@quendal/records'
import type { ImportCounts, ImportOutcome } from '@quendal/records/client/writes/imports'
import { fieldKind } from '@quendal/records/field-kinds'
import {
  IMPORT_UNDER_WAY,
  type ImportEnd,
  type ImportFacts,
  type ImportRun,
  isWrittenIn,
  oneAtATime,
  type RowArrangement,
  runImport,
} from '../import-runs'
import { fieldKeysOf } from '../table-declaration'
import {
  columnNumberReader,
  type DateColumn,
  fieldLabel,
  NUMBER_KINDS,
  normaliseName,
  numberText,
  type RelationNameIndex,
  relationNameIndex,
} from '../typed-values'
import { type ArrangedRows, rowsToWrite } from './arrange-rows'
import { kindOfPlanType, kindSpec, type NewKind } from './column-kinds'
import {
  type CellRefusal,
  type ColumnVerdict,
  choiceIndexFrom,
  isChoiceField,
  judgeColumn,
  judgeImportValue,
  spellingFor,
} from './judge-column'
import { DEFAULT_LINK_CHOICES, type LinkChoices, linkedCell, linkSummary, namesInColumn } from './linked-names'
import { type ImportRow, type Mapping, NAME_HEADER, type PlanColumn } from './plan'
import { valuesIn } from './title-column'

export interface LinkColumn {
  readonly header: string
  readonly field: TableField
}

export type NameIndexes = ReadonlyMap<string, RelationNameIndex>

/** Looks up the names in these columns. An index that is handed in is taken as it stands. */
export async function matchNames(
  client: RecordsClient,
  columns: readonly LinkColumn[],
  rows: readonly ImportRow[],
  known: NameIndexes = new Map(),
): Promise<RecordsResult<NameIndexes>> {
  const indexes = new Map<string, RelationNameIndex>()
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

/** A column whose cells are written as the dates that they read as. */
export interface DateColumnToWrite {
  readonly header: string
  readonly withTime: boolean
  readonly read: DateColumn
  /** Cells that are no dates are emptied, or sent for the store to refuse their rows. */
  readonly unread: 'empty' | 'skip'
}

export interface ImportJob {
  readonly facts: ImportFacts
  readonly sourceName: string
  readonly bytes: number
  readonly columns: readonly PlanColumn[]
  /** The keys of the fields that the table had when the columns were looked at. */
  readonly knownKeys: readonly string[]
  readonly leftOut: ReadonlySet<string>
  readonly mapping: Mapping
  readonly arranged: ArrangedRows
  readonly arrangement: RowArrangement
  /** The linked column whose names fill the field that names a row. */
  readonly titleFromLink?: string | undefined
  readonly links: readonly LinkColumn[]
  readonly names: NameIndexes
  /** By field key. */
  readonly linkChoices: ReadonlyMap<string, LinkChoices>
  readonly dates: readonly DateColumnToWrite[]
  readonly verdicts: readonly ColumnVerdict[]
  /** Cells that would be refused are emptied, and listed afterwards. */
  readonly setsAside: boolean
  readonly addsChoices: boolean
  /** Columns that go nowhere become new fields. */
  readonly creates: boolean
  readonly kinds: ReadonlyMap<string, NewKind>
  readonly unmapped: 'propose' | 'create' | 'ignore'
  readonly onDuplicate: string
  readonly dedupeKey: string
  /** Also if the store knows the rows. */
  readonly force: boolean
  readonly choices?: ImportRun['choices']
  readonly stop?: AbortSignal
}

export type JobPhase = 'linking' | 'declaring' | 'writing'

export interface JobReport {
  phase(phase: JobPhase): void
  mapped(mapping: Mapping): void
  matched(names: NameIndexes): void
  columnsAdded(columns: readonly Readonly<Record<string, unknown>>[]): void
  setAside(cells: readonly CellRefusal[]): void
  progress(counts: ImportCounts, outcomes: readonly ImportOutcome[]): void
  notKept(): void
  silence(isSilent: boolean): void
}

const COLUMNS_PER_CALL = 20
const SAMPLES_PER_COLUMN = 20

/** Ends the work; the person reads why. */
class Refused extends Error {
  constructor(readonly error: RecordsError) {
    super(error.message)
  }
}

async function done<Data>(answer: Promise<RecordsResult<Data>>): Promise<Data> {
  const result = await answer
  if (!result.ok) throw new Refused(result.error)
  return result.data
}

export const addChoices = (client: RecordsClient, fieldId: string, words: readonly string[]) =>
  client.fieldUpdate({ field_id: fieldId, patch: { options_add: words } })

async function settleLinks(client: RecordsClient, job: ImportJob, report: JobReport): Promise<NameIndexes> {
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
    for (const { index, ambiguous } of doubles) {
      for (const { name } of ambiguous) {
        const [winner, ...losers] = index.byName.get(normaliseName(name)) ?? []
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

/** Rows that show the store some values of each column. */
export function sampleRows(
  rows: readonly ImportRow[],
  headers: readonly string[],
  most = SAMPLES_PER_COLUMN,
): ImportRow[] {
  const wanted = new Map(headers.map((header) => [header, most]))
  const samples: Record<string, string>[] = []
  for (const row of rows) {
    if (wanted.size === 0) break
    const sample: [string, string][] = []
    for (const [header, left] of wanted) {
      const text = row[header] ?? ''
      if (text.trim() === '') continue
      sample.push([header, text])
      if (left === 1) wanted.delete(header)
      else wanted.set(header, left - 1)
    }
    if (sample.length > 0) samples.push(Object.fromEntries(sample))
  }
  const empty = Object.fromEntries(headers.map((header) => [header, '']))
  return [{ ...empty, ...samples[0] }, ...samples.slice(1)]
}

async function declareColumns(client: RecordsClient, job: ImportJob, report: JobReport): Promise<Mapping> {
  let mapping = job.mapping
  if (!job.creates) return mapping
  const table_id = job.facts.tableId
  const { rows } = job.arranged
  let open = job.columns.filter(({ header }) => !Object.hasOwn(mapping, header) && !job.leftOut.has(header))
  const map = (more: Mapping) => {
    mapping = { ...mapping, ...more }
    report.mapped(mapping)
  }
  if (open.length > 0) {
    report.phase('declaring')
    const fields = await done(client.fields({ table_id, recordType: '*' }))
    const keys = fields.map(({ key }) => key)
    // A former try whose answer was lost may have made some of them.
    const since = new Map(
      fields.flatMap((field) => (job.knownKeys.includes(field.key) ? [] : [[fieldLabel(field), field.key] as const])),
    )
    const made = open.flatMap(({ header, label }) => {
      const key = since.get(label)
      return key === undefined ? [] : [[header, key] as const]
    })
    if (made.length > 0) map(Object.fromEntries(made))
    open = open.filter(({ header }) => !Object.hasOwn(mapping, header))
    const isOwnKind = ({ header, type }: PlanColumn) => {
      const kind = job.kinds.get(header)
      return !kind || kind === kindOfPlanType(type)
    }
    for (const column of open.filter((one) => !isOwnKind(one))) {
      const { header, label, fieldKey } = column
      const key = fieldKey ?? fieldKeysOf([label], keys)[0] ?? header
      const spec = { label, key, ...kindSpec(job.kinds.get(header) ?? 'text', column, valuesIn(rows, header)) }
      await done(client.fieldDeclare({ table_id, spec }))
      keys.push(key)
      map({ [header]: key })
    }

    const rest = open.filter(isOwnKind).map(({ header }) => header)
    const added: Readonly<Record<string, unknown>>[] = []
    for (let start = 0; start < rest.length; start += COLUMNS_PER_CALL) {
      const samples = sampleRows(rows, rest.slice(start, start + COLUMNS_PER_CALL))
      const declared = await client.importDeclareColumns({ table_id, rows: samples, mapping })
      if (declared.ok) {
        added.push(...declared.data.columns_added)
        map(declared.data.mapping)
      }
      report.columnsAdded(added)
      if (!declared.ok) throw new Refused(declared.error)
    }
  }
  await orderFields(client, job, mapping)
  return mapping
}

/** Puts the table's fields in the order of the file. It only looks nicer, so a failure is passed over. */
async function orderFields(client: RecordsClient, { facts, columns, leftOut }: ImportJob, mapping: Mapping) {
  const keys = columns.flatMap(({ header }) => (leftOut.has(header) ? [] : (mapping[header] ?? [])))
  const read = await client.fields({ table_id: facts.tableId, recordType: '*' })
  if (!read.ok) return
  const places = new Map(read.data.map((field) => [field.key, field]))
  const fields = [...new Set(keys)].flatMap((key) => places.get(key) ?? [])
  const sorts = fields.map(({ sort }) => sort).filter(isFiniteNumber)
  if (sorts.length === fields.length && sorts.every((sort, index) => index === 0 || sort >= (sorts[index - 1] ?? sort)))
    return
  sorts.sort((one, other) => one - other)
  for (const [index, field] of fields.entries()) {
    const sort = sorts[index] ?? 10 * (index + 1)
    if (sort !== field.sort) await client.fieldUpdate({ field_id: field.id, patch: { sort } })
  }
}

/** How the cells of columns of numbers are read, by header. */
function numberReaders(job: ImportJob): ReadonlyMap<string, (text: string) => unknown> {
  const cellsOf = (header: string) => job.arranged.rows.map((row) => row[header] ?? '')
  const added = [...job.kinds].flatMap(([header, kind]) =>
    NUMBER_KINDS.includes(kind) ? [[header, columnNumberReader(cellsOf(header))] as const] : [],
  )
  const mapped = job.verdicts.flatMap(({ header, field }) => {
    if (!NUMBER_KINDS.includes(fieldKind(field))) return []
    const spelling = spellingFor(field, cellsOf(header))
    const read = (text: string) => {
      const { value, refusal } = judgeImportValue(field, text, {}, spelling)
      return refusal === undefined ? value : undefined
    }
    return [[header, read] as const]
  })
  return new Map([...added, ...mapped])
}

interface WrittenRows {
  readonly rows: readonly ImportRow[]
  readonly setAside: readonly CellRefusal[]
}

/** The rows as they are sent, and the cells that were emptied in them. */
function writtenRows(job: ImportJob, names: NameIndexes): WrittenRows {
  const { arranged, arrangement, leftOut, titleFromLink } = job
  const headers = job.columns.map(({ header }) => header).filter((header) => !leftOut.has(header))
  const isWritten = isWrittenIn(arrangement)
  const setAside: CellRefusal[] = []
  const refused = new Map<string, ReadonlySet<string>>()
  if (job.setsAside) {
    for (const { header, refusals } of job.verdicts) {
      refused.set(header, new Set(refusals.map(({ raw }) => raw)))
      setAside.push(...refusals.filter(({ line }) => isWritten(line - 1)))
    }
  }
  const dates = new Map(job.dates.map((date) => [date.header, { ...date, unreadTexts: new Set(date.read.unread) }]))
  for (const { header, unread, unreadTexts, withTime } of dates.values()) {
    if (unread !== 'empty') continue
    const why = withTime ? 'not a date and time' : 'not a date'
    for (const [index, row] of arranged.rows.entries()) {
      const raw = row[header] ?? ''
      const isKnown = refused.get(header)?.has(raw.trim())
      if (unreadTexts.has(raw) && isWritten(index) && !isKnown) setAside.push({ header, line: index + 1, raw, why })
    }
  }
  const links = new Map(job.links.map((link) => [link.header, link.field]))
  const numbers = numberReaders(job)

  function cellOf(header: string, text: string): string {
    if (refused.get(header)?.has(text.trim())) return ''
    const date = dates.get(header)
    if (date) return date.read.readings.get(text) ?? (date.unread === 'empty' ? '' : text)
    const readNumber = numbers.get(header)
    if (readNumber) return numberText(text, readNumber)
    const field = links.get(header)
    const choices = job.linkChoices.get(field?.key ?? '') ?? DEFAULT_LINK_CHOICES
    return field ? linkedCell(text, field, names.get(header), choices) : text
  }
  const rows = rowsToWrite(arranged, arrangement).map(({ row }) =>
    Object.fromEntries([
      ...headers.map((header) => [header, cellOf(header, row[header] ?? '')]),
      ...(titleFromLink === undefined ? [] : [[NAME_HEADER, (row[titleFromLink] ?? '').trim()]]),
    ]),
  )
  const lineOf = (line: number) => arranged.lines[line - 1]?.[0] ?? line
  return { rows, setAside: setAside.map((cell) => ({ ...cell, line: lineOf(cell.line) })) }
}

/** Does all that the panel promises. A refusal before the rows answers as an import that has not begun. */
export const performImport = (client: RecordsClient, job: ImportJob, report: JobReport): Promise<ImportEnd> =>
  // New choices, records and columns must not come twice either.
  oneAtATime<ImportEnd>(
    `quendal.records-ui.import-job:${job.facts.tableId}:${job.facts.digest}`,
    () => prepareAndSend(client, job, report),
    () => ({ at: 'not-begun', error: IMPORT_UNDER_WAY }),
  )

/** Whoever presses quickly may be ahead of the choices that the columns are compared with. */
async function withAllVerdicts(client: RecordsClient, job: ImportJob): Promise<ImportJob> {
  const { rows } = job.arranged
  const isUnread = ({ header, field, judged }: ColumnVerdict) =>
    judged === 0 && isChoiceField(field) && rows.some((row) => row[header]?.trim())
  const verdicts: ColumnVerdict[] = []
  for (const verdict of job.verdicts) {
    const { header, field } = verdict
    const options = isUnread(verdict) ? await done(client.fieldOptions({ field_id: field.id })) : undefined
    verdicts.push(options ? judgeColumn(header, field, rows, { options: choiceIndexFrom(options) }) : verdict)
  }
  return { ...job, verdicts }
}

async function prepareAndSend(client: RecordsClient, given: ImportJob, report: JobReport): Promise<ImportEnd> {
  try {
    const job = await withAllVerdicts(client, given)
    if (job.addsChoices) {
      for (const { field, newChoices } of job.verdicts) {
        if (newChoices.length > 0) await done(addChoices(client, field.id, newChoices))
      }
    }
    const names = await settleLinks(client, job, report)
    const { rows, setAside } = writtenRows(job, names)
    report.setAside(setAside)
    const mapping = await declareColumns(client, job, report)
    report.phase('writing')
    const { facts, bytes, unmapped, dedupeKey, force, choices, stop } = job
    return await runImport(client, {
      facts,
      arrangement: job.arrangement,
      rows,
      mapping,
      unmapped,
      beginning: {
        format: 'csv',
        source_name: job.sourceName || null,
        source_columns: job.columns.flatMap(({ header }) => (job.leftOut.has(header) ? [] : [header])),
        file_bytes: bytes,
        dedupe_key: dedupeKey || null,
        policy: { on_duplicate: job.onDuplicate, unmapped, rows_total: rows.length, file_bytes: bytes },
        force,
      },
      ...(choices && { choices }),
      ...(stop && { stop }),
      onSilence: report.silence,
      onProgress: report.progress,
      onNotKept: report.notKept,
    })
  } catch (error) {
    if (error instanceof Refused) return { at: 'not-begun', error: error.error }
    throw error
  }
}
