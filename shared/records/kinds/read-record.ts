/*
 * Turns one record into a kind value through the reads of a port. The sources come first: the
 * record, its table's facts and the table's own document, which may carry a kind. From them a
 * value is built together with the records contained in it. If the table records no kind but has a
 * usable binding, the bound value then takes the place of that first one. Failures come back as
 * results, while contained records that could not be opened are gathered in the withheld list.
 */
import { slices } from '@quendal/data/doors/reads/long-lists'
import { ARCHIVED_RECORD_SENTENCE, failure, joinedInTurn, mapData, success } from '@quendal/data/results'
import { NO_ACCESS, NOT_THERE } from '@quendal/data/results/codes'
import { textOr } from '@quendal/data/stored-values'
import type { RecordsFailure, RecordsResult } from '@quendal/data/types'
import type { SplitDocument } from '../documents'
import { type KindBinding, kindBindingOf, missingKeyLabels } from './binding'
import { fillRelationWords, kindValueOf, readLinkedDocuments } from './bound-value'
import { readContainedRecords } from './contained'
import { type KindFacts, type KindValue, type RowFacts, rowFacts, tableOwnKind } from './facts'
import type { KindReaderPort, WithheldField } from './port'

/**
 * The most ids that one readMany call gets for linked records. 450 ids go out as 200, 200 and 50,
 * one call after the other.
 */
const LINKED_PER_CALL = 200

export interface KindRecordRead {
  readonly record_id: string
  readonly table_id: string
  readonly kind: string
  readonly value: KindValue
  readonly withheld: readonly WithheldField[]
  /** This member and the next two are there when the record's table is bound to a kind. */
  readonly missing?: readonly string[]
  readonly missing_labels?: readonly string[]
  readonly problem?: string
  readonly row?: RowFacts
}

/**
 * What both exported readers work from, so that the record is fetched once. The kind is undefined
 * when the table's document names none or may not be opened.
 */
interface Sources {
  readonly table_id: string
  readonly facts: KindFacts
  readonly record: SplitDocument
  readonly kind: string | undefined
}

const gone = (record_id: string) =>
  failure({
    code: 'not_found',
    sqlstate: NOT_THERE,
    message: ARCHIVED_RECORD_SENTENCE,
    detail: { archived: true, record_id },
  })

/**
 * Files the problem first, then refuses. The filing is awaited, but its rejection is swallowed, so
 * the caller gets the same refusal either way.
 */
async function refuseWithoutKind(port: KindReaderPort, table_id: string): Promise<RecordsFailure> {
  const message = `This record is an agent's output, but its table (${table_id}) never recorded which shape it holds, so it cannot be shown as that shape. Nothing was guessed.`
  const context = { table_id, kept_for: 'agent_output' }
  // The person is told the same whether or not it could be filed.
  await port.fileSystemError({ kind: 'agent-output-without-kind', error_text: message, context }).catch(() => {})
  return failure({
    code: 'not_supported',
    message,
    hint: "The output table's document carries kept_for = agent_output and no kind. Record the kind on the table; nothing was guessed.",
  })
}

async function readSources(port: KindReaderPort, recordId: string): Promise<RecordsResult<Sources>> {
  // Started before the table is known, since it needs the record's id alone. It runs beside
  // recordTable and is awaited further down with the other reads.
  const readingRecord = port.readDocument(recordId)
  const table = await port.recordTable(recordId)
  if (!table.ok) return table
  const table_id = table.data
  // A port without readTableDocument gives undefined here, and the table's record is then read
  // like any other.
  const readingOwn = port.readTableDocument?.(table_id) ?? port.readDocument(table_id)
  const [facts, record, own] = await Promise.all([port.tableKindFacts(table_id), readingRecord, readingOwn])
  if (!facts.ok) return facts
  // The checks run in a fixed order, so with several failures the facts' error wins over the
  // record's. A record that is not there becomes the archived sentence; other errors pass on
  // unchanged.
  if (!record.ok) return record.error.sqlstate === NOT_THERE ? gone(recordId) : record
  // A person may be allowed to see a record and not its table's document. Such a refusal counts as
  // an empty document, so no kind is found; a different failure ends the read.
  if (!own.ok && own.error.sqlstate !== NO_ACCESS) return own

  const document = own.ok ? own.data.document : {}
  const kind = tableOwnKind(document)
  if (!kind && document.kept_for === 'agent_output') return refuseWithoutKind(port, table_id)
  return success({ table_id, facts: facts.data, record: record.data, kind })
}

/**
 * Makes a failed read, or a port without the member, into undefined. Words and linked documents
 * are extras: without them the record is still shown.
 */
const dataOrNothing = <Data>(result: RecordsResult<Data> | undefined) => (result?.ok ? result.data : undefined)

async function boundValueOf(port: KindReaderPort, recordId: string, binding: KindBinding, { facts, record }: Sources) {
  // The hidden keys go to each step below, so that a binding does not bring a hidden field back
  // under another name or through its link.
  const hidden = Object.keys(record.hidden)
  const readWords = async (fieldId: string, ids: string[]) => dataOrNothing(await port.relationWords?.(fieldId, ids))
  const readMany = async (tableId: string, ids: string[]) =>
    dataOrNothing(await joinedInTurn(slices(ids, LINKED_PER_CALL), (some) => port.readMany(tableId, some)))
  const [words, linked] = await Promise.all([
    fillRelationWords(binding, [record], readWords, hidden),
    readLinkedDocuments(binding, [record.document], readMany, hidden),
  ])
  const { value, missing } = kindValueOf(binding, record.document, hidden, words, linked, recordId)
  // With nothing missing this is false, and spreading false adds no member, so missing_labels is
  // absent and not an empty list.
  const labels = missing.length > 0 && { missing_labels: missingKeyLabels(binding, missing, facts.fields) }
  return { kind: binding.kind, value, missing, ...labels }
}

async function kindReadOf(
  port: KindReaderPort,
  record_id: string,
  sources: Sources,
): Promise<RecordsResult<KindRecordRead>> {
  const { table_id, facts, record, kind } = sources
  // Handed to readContainedRecords to be filled in place; the same array is then returned with the
  // value.
  const withheld: WithheldField[] = []
  const value = await readContainedRecords(port, record_id, { ...facts, id: table_id }, record, kind, withheld, 0)
  if (!value.ok) return value
  const own = { record_id, table_id, kind: textOr(value.data.__kind, ''), value: value.data, withheld }
  // A kind that the table records wins, and its binding is then not looked at.
  const binding = kind ? null : kindBindingOf(facts)
  if (!binding) return success(own)
  if (binding.problem) return success({ ...own, problem: binding.problem })
  // The spread comes last so that the bound kind and value replace the table's own, while the ids
  // and the withheld list stay.
  return success({ ...own, ...(await boundValueOf(port, record_id, binding, sources)) })
}

/**
 * Reads a record as a kind value. The kind is the one that the table records for its rows, else the one that it is
 * bound to, else a kind of the table's own.
 */
export async function readRecordAsKind(port: KindReaderPort, recordId: string): Promise<RecordsResult<KindRecordRead>> {
  const sources = await readSources(port, recordId)
  return sources.ok ? kindReadOf(port, recordId, sources.data) : sources
}

export async function readRecordAsKindWithRow(
  port: KindReaderPort,
  recordId: string,
): Promise<RecordsResult<KindRecordRead>> {
  // The sources are read here and not through readRecordAsKind, because the row facts need the
  // same document and a second read could find a changed one.
  const sources = await readSources(port, recordId)
  if (!sources.ok) return sources
  const { facts, record } = sources.data
  return mapData(await kindReadOf(port, recordId, sources.data), (read) => ({
    ...read,
    row: rowFacts(facts, record.document),
  }))
}
