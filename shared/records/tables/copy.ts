// Reads what the store says of a table copy. Members that it leaves out get a default.

import { filledOr, numberOr, oneOf, recordOf, recordsOf, type Stored, textsOf } from '@quendal/data/stored-values'
import { isRecord } from '@quendal/kit/unknown-value'
import { countOf, type Named, namedOf } from './move'

/**
 * The list serves twice: oneOf checks a stored status against it at run time, and
 * TableCopyProgress takes its status type from it. A status that is not listed, such as 'paused',
 * makes tableCopyProgressOf return undefined for the whole answer.
 */
const STATUSES = ['copying', 'done', 'busy', 'failed', 'discarded'] as const
const SOURCE_NAME = 'the table it was copied from'
const ORGANIZATION_NAME = 'its organization'

export interface ProgressCounter {
  readonly done: number
  readonly total: number
}

function counterOf(stored: unknown): ProgressCounter {
  const { done, total } = recordOf(stored)
  return { done: countOf(done), total: countOf(total) }
}

/**
 * Null says that the store gave no counter at all, which counterOf alone would turn into 0 of 0.
 */
const counterOrNull = (stored: unknown) => (isRecord(stored) ? counterOf(stored) : null)

export interface TableCopyProgress {
  /** The id of the new table. */
  readonly tableId: string
  readonly tableName: string
  readonly status: (typeof STATUSES)[number]
  readonly step: string
  readonly sentence: string | null
  readonly pass: { readonly setupMs: number; readonly units: number; readonly ms: number } | null
  readonly choiceLists: ProgressCounter
  readonly fields: ProgressCounter
  readonly views: ProgressCounter
  readonly records: ProgressCounter | null
}

export function tableCopyProgressOf(response: unknown): TableCopyProgress | undefined {
  const { duplicated, table, status: said, step, sentence, pass, progress } = recordOf(response)
  const { id, name } = namedOf(table, 'The copy')
  const status = oneOf(STATUSES, said)
  // Only a literal true counts, so the text 'true' is turned down. Without an id or a known status
  // the caller gets undefined instead of a progress made up of defaults.
  if (duplicated !== true || !id || !status) return undefined
  const { choice_lists, fields, views, records } = recordOf(progress)
  return {
    tableId: id,
    tableName: name,
    status,
    step: filledOr(step, ''),
    sentence: filledOr(sentence, null),
    pass: isRecord(pass) ? { setupMs: countOf(pass.setup_ms), units: countOf(pass.units), ms: countOf(pass.ms) } : null,
    choiceLists: counterOf(choice_lists),
    fields: counterOf(fields),
    views: counterOf(views),
    records: counterOrNull(records),
  }
}

/**
 * Entries are judged one by one. One without a table id gives an empty list, which flatMap
 * flattens away, and the others keep their order. Any status but 'failed' is read as 'copying', so
 * an entry that says 'done' is listed as 'copying' too.
 */
export function copiesUnderWayOf(response: unknown) {
  return recordsOf(response).flatMap((copy) => {
    const { id, name } = namedOf(copy.table, 'A copy')
    if (!id) return []
    return {
      tableId: id,
      tableName: name,
      organization: namedOf(copy.organization, ORGANIZATION_NAME),
      from: namedOf(copy.from, SOURCE_NAME),
      status: copy.status === 'failed' ? ('failed' as const) : ('copying' as const),
      sentence: filledOr(copy.sentence, null),
      startedAt: filledOr(copy.started_at, null),
      records: counterOrNull(copy.records),
    }
  })
}

const copiedOf = (stored: Stored) => ({
  fields: countOf(stored.fields),
  choiceLists: countOf(stored.choice_lists),
  choices: countOf(stored.choices),
  views: countOf(stored.views),
  records: countOf(stored.records),
  withRecords: stored.with_records === true,
})

/**
 * Two kinds of default are at work. countOf turns a missing number into 0, while numberOr with
 * null keeps "not told" apart from "none": an empty record gives privateViewsLeft 0 but
 * archivedRecordsLeft null. hiddenColumns keeps the store's keys and reads each count, so { pay:
 * '3' } becomes { pay: 3 }.
 */
const leftBehindOf = (stored: Stored) => ({
  archivedFieldsLeft: countOf(stored.archived_fields),
  archivedRecordsLeft: numberOr(stored.archived_records, null),
  recordsNotYoursLeft: numberOr(stored.records_not_yours_to_open, null),
  hiddenColumns: Object.fromEntries(
    Object.entries(recordOf(stored.hidden_columns)).map(([key, count]) => [key, countOf(count)]),
  ),
  privateViewsLeft: countOf(stored.private_views),
  rowReferencesDropped: textsOf(stored.row_references_dropped),
  viewsSharedAsNewViews: textsOf(stored.views_shared_as_new_views),
  viewsNotCopied: textsOf(stored.views_not_copied),
  notCopied: textsOf(stored.not_copied),
})

const changesOf = (stored: Stored) => ({
  columnsArchivedSince: textsOf(stored.columns_archived_since),
  rowsChangedAfterCopied: countOf(stored.rows_changed_after_copied),
  rowsArchivedSince: numberOr(stored.rows_archived_since, null),
  rowsAddedSince: numberOr(stored.rows_added_since, null),
})

/**
 * What leftBehindOf returns lies flat in the result, not under a member of its own. The types
 * follow from the reader functions, so a member added to one of their objects appears here as
 * well.
 */
export interface TableCopyResult extends ReturnType<typeof leftBehindOf> {
  readonly table: Named
  readonly from: Named & { readonly organizationId: string }
  /**
   * Null where the store gives no id. A name alone is not enough, because namedOf fills in a
   * default name anyway.
   */
  readonly organization: Named | null
  readonly copied: ReturnType<typeof copiedOf>
  readonly changedDuringCopy: ReturnType<typeof changesOf>
  readonly path: string
}

export function tableCopyResultOf(response: unknown): TableCopyResult | undefined {
  const stored = recordOf(response)
  const [table, organization] = [namedOf(stored.table, 'The copy'), namedOf(stored.organization, ORGANIZATION_NAME)]
  // Only 'done' passes. A copy that is still under way or has failed gives undefined here, even
  // when its table already has an id.
  if (stored.duplicated !== true || stored.status !== 'done' || !table.id) return undefined
  return {
    table,
    from: { ...namedOf(stored.from, SOURCE_NAME), organizationId: filledOr(recordOf(stored.from).organization_id, '') },
    organization: organization.id ? organization : null,
    copied: copiedOf(recordOf(stored.copied)),
    ...leftBehindOf(recordOf(stored.left_behind)),
    changedDuringCopy: changesOf(recordOf(stored.changed_during_copy)),
    path: filledOr(stored.path, `/data/${table.id}`),
  }
}
