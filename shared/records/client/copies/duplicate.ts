/*
 * Starts a table copy and drives it to its end. The first answer and each later one are read as
 * progress, which is shown to the caller, checked for standstill and only then judged by its
 * status. Once an answer has named the copy, the failures returned from here carry its id, so that
 * the unfinished table can be found.
 */
import { failure, success } from '@quendal/data/results'
import { recordOf } from '@quendal/data/stored-values'
import type { RecordsError, RecordsResult } from '@quendal/data/types'
import { nap } from '@quendal/kit/nap'
import { isRecord } from '@quendal/kit/unknown-value'
import { type TableCopyProgress, type TableCopyResult, tableCopyProgressOf, tableCopyResultOf } from '../../tables/copy'
import type { ClientCore } from '../core'
import type { OfTable } from '../inputs'

const WHERE = 'tableDuplicate'
/**
 * Bounds the loop even if the store reports movement without end.
 */
const MOST_PASSES = 10_000
const BUSY_WAIT_MS = 1000

/**
 * There is no id when the very first answer could not be read.
 */
function unreadableCopy(copyId: string | undefined): RecordsError {
  return {
    code: 'not_supported',
    message:
      'The record store answered the copy in a shape this client cannot read. Look in the table list before trying again.',
    ...(copyId && { hint: `copy ${copyId}`, detail: { copyId } }),
  }
}

function stalledCopy({ tableId, tableName, step, records }: TableCopyProgress, passes: number): RecordsError {
  const at = records
    ? `${records.done.toLocaleString('en-US')} of ${records.total.toLocaleString('en-US')} rows`
    : `step ${step || 'busy'}`
  return {
    code: 'internal',
    message: `The copy of ${tableName} stopped moving at ${at} after ${passes} passes, so it was stopped and not handed over.`,
    hint: `copy ${tableId}`,
    detail: { copyId: tableId, stalledAt: step, passes },
  }
}

function withCopyId({ detail, ...error }: RecordsError, copyId: string): RecordsError {
  // A detail that is not a record is kept under `storeDetail`: 'words' becomes `{ storeDetail:
  // 'words', copyId }`. `copyId` is written last, so it wins over one already there.
  const more = isRecord(detail) ? detail : detail === undefined || detail === null ? {} : { storeDetail: detail }
  return { ...error, detail: { ...more, copyId } }
}

/** Returns a function that is told of each pass and returns how many passes in a row have brought no progress. */
function stillPassCounter(): (progress: TableCopyProgress) => number {
  // Undefined equals no signature, so the first pass that is not busy counts as movement.
  let lastSignature: string | undefined
  let still = 0
  return ({ status, step, choiceLists, fields, views, records, pass }) => {
    // A busy pass leaves the signature alone, so equal counts before and after it are still no
    // progress.
    if (status === 'busy') return ++still
    // The status is left out: a change to done with the same counts is not movement.
    const signature = JSON.stringify([step, choiceLists, fields, views, records])
    // Making links may change none of these counts, so units done in that step count as movement
    // too.
    const moved = signature !== lastSignature || (step === 'links' && (pass?.units ?? 0) > 0)
    lastSignature = signature
    still = moved ? 0 : still + 1
    return still
  }
}

type OnProgress = (progress: TableCopyProgress) => void

async function driveCopy(core: ClientCore, first: unknown, onProgress?: OnProgress) {
  const { copyStallPasses } = await core.limits()
  // Kept from the first answer, as fallbacks for a last one that lacks them.
  const { from, organization } = recordOf(first)
  const stillPassesAt = stillPassCounter()
  let latest = first
  let copyId: string | undefined
  for (let pass = 0; pass < MOST_PASSES; pass++) {
    const progress = tableCopyProgressOf(latest)
    if (!progress) break
    copyId = progress.tableId
    onProgress?.(progress)
    const still = stillPassesAt(progress)
    // Must come before the check for done, so that a copy that stood still too long is not handed
    // over.
    if (still >= copyStallPasses) return core.refuse(stalledCopy(progress, still), WHERE)
    if (progress.status === 'done') {
      const result = tableCopyResultOf({ from, organization, ...recordOf(latest) })
      if (result) return success(result)
      break
    }
    if (progress.status === 'failed' || progress.status === 'discarded') {
      const message = progress.sentence ?? 'This copy was stopped and not handed over.'
      const { error } = core.refuse({ code: 'refused_by_rule', message, detail: { copyId } }, WHERE)
      // The hint is added after the refusal was reported, so only the caller sees it.
      return failure({ ...error, hint: `copy ${copyId}` })
    }
    // Only a busy store is given time; otherwise the next pass is asked for at once.
    if (progress.status === 'busy') await nap(BUSY_WAIT_MS)
    const next = await core.callLoose('table_duplicate_continue', { p_table_id: copyId }, WHERE)
    if (!next.ok) return failure(withCopyId(next.error, copyId))
    latest = next.data
  }
  // Reached when an answer cannot be read, when its status is done but gives no result, or when
  // the passes run out.
  return core.refuse(unreadableCopy(copyId), WHERE)
}

interface TableDuplication extends OfTable {
  readonly name?: string
  readonly with_records?: boolean
  readonly onProgress?: OnProgress
}

/** The store copies in passes. This asks for one after another until the copy is done, fails or stops moving. */
export async function tableDuplicate(
  core: ClientCore,
  input: TableDuplication,
): Promise<RecordsResult<TableCopyResult>> {
  // A blank name is sent as null, and records are copied only on an explicit true.
  const args = {
    p_table_id: input.table_id,
    p_name: input.name?.trim() || null,
    p_with_records: input.with_records === true,
  }
  const first = await core.ask('table_duplicate', args, WHERE)
  return first.ok ? driveCopy(core, first.data, input.onProgress) : first
}
