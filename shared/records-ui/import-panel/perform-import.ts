// What happens when a person presses "Import": choices, links and new fields first, then the rows.
import { runInSlices } from '@quendal/kit/run-in-slices'
import type { RecordsClient } from '@quendal/records'
import { IMPORT_UNDER_WAY, type ImportEnd, oneAtATime, runImport } from '../import-runs'
import { declareColumns } from './declare-columns'
import { done, type ImportJob, type JobReport, Refused } from './import-job'
import { type ColumnVerdict, choiceIndexFrom, isChoiceField, judgeInSteps } from './judge-column'
import { settleLinks } from './settle-links'
import { writtenRows } from './written-rows'

export const addChoices = (client: RecordsClient, fieldId: string, words: readonly string[]) =>
  client.fieldUpdate({ field_id: fieldId, patch: { options_add: words } })

/** Does all that the panel promises. A refusal before the rows answers as an import that has not begun. */
export const performImport = (client: RecordsClient, job: ImportJob, report: JobReport): Promise<ImportEnd> =>
  // New choices, records and columns must not come twice either.
  oneAtATime<ImportEnd>(
    `quendal.records-ui.import-job:${job.facts.tableId}:${job.facts.digest}`,
    () => prepareAndSend(client, job, report),
    () => ({ at: 'not-begun', error: IMPORT_UNDER_WAY }),
  )

/** Whoever presses quickly may be ahead of the choices that the columns are compared with, and of the looks at long columns. */
async function withAllVerdicts(client: RecordsClient, job: ImportJob): Promise<ImportJob> {
  const { rows } = job.arranged
  const isUnread = ({ header, field, judged }: ColumnVerdict) =>
    judged === 0 && isChoiceField(field) && rows.some((row) => row[header]?.trim())
  const verdicts: ColumnVerdict[] = []
  for (const verdict of job.verdicts) {
    const { header, field } = verdict
    const options = isUnread(verdict) ? await done(client.fieldOptions({ field_id: field.id })) : undefined
    const indexes = { names: job.names.get(header), ...(options && { options: choiceIndexFrom(options) }) }
    const isOpen = options !== undefined || verdict.isPending
    verdicts.push(isOpen ? await runInSlices(judgeInSteps(header, field, rows, indexes)) : verdict)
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
    const { rows, setAside } = await runInSlices(writtenRows(job, names))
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
