/*
 * Lists a table's last imports in a collapsed section and lets the person open the refused rows of
 * one at a time. `RecentImports` asks the records client for the list, and `Report` asks for one
 * import's refusals once it is mounted by the open entry. Both keep the answer as a `Read` and
 * draw from whichever part of it is set.
 */
import { filledOr } from '@quendal/data/stored-values'
import { Button } from '@quendal/design-system/control-button'
import { formatDateTime } from '@quendal/kit/format-time'
import type { RecordsClient, RecordsError } from '@quendal/records'
import { useEffect, useState } from 'react'
import { RefusalLine } from '../notices'
import { useRecordsClient } from '../reads'
import { rowsText } from './words'

/**
 * Picks the successful branch of what the client method answers, so the data types here follow the
 * client.
 */
type Answer<Name extends 'imports' | 'importReport'> = Extract<
  Awaited<ReturnType<RecordsClient[Name]>>,
  { ok: true }
>['data']

/**
 * With neither part set, the answer is still awaited. Each answer replaces the whole object, so
 * data and an error are not held together.
 */
interface Read<Data> {
  readonly data?: Data
  readonly error?: RecordsError
}

function Report({ importId }: { importId: string }) {
  const client = useRecordsClient()
  const [report, setReport] = useState<Read<Answer<'importReport'>>>({})
  useEffect(() => {
    void client
      .importReport({ import_id: importId, state: 'refused', limit: 200 })
      .then((read) => setReport(read.ok ? { data: read.data } : { error: read.error }))
  }, [client, importId])
  // The error is tested first: a failed read has no data either, and would otherwise show as still
  // reading.
  if (report.error) return <RefusalLine error={report.error} />
  if (!report.data) return <p>Reading…</p>
  const { rows, note } = report.data
  return (
    <>
      <ul className="max-h-60 overflow-auto">
        {rows.map(({ row, reason }) => (
          <li key={row} className="wrap-anywhere py-0.5">
            Row {row}: {reason}
          </li>
        ))}
      </ul>
      {rows.length === 0 && <p>No row was refused.</p>}
      {note && <p>{note}</p>}
    </>
  )
}

/** The table's last imports. `version` changes when there is a new one. */
export function RecentImports({ tableId, version }: { tableId: string; version: unknown }) {
  const client = useRecordsClient()
  const [imports, setImports] = useState<Read<Answer<'imports'>>>({})
  // The id of the one open import. Opening another closes the former and unmounts its report.
  const [open, setOpen] = useState<string>()
  // biome-ignore lint/correctness/useExhaustiveDependencies: they are read again for each version.
  useEffect(() => {
    // Cleared when the table or version changes, so a late answer for the former one cannot
    // overwrite the newer list.
    let isCurrent = true
    void client.imports({ table_id: tableId, limit: 10 }).then((read) => {
      if (isCurrent) setImports(read.ok ? { data: read.data } : { error: read.error })
    })
    return () => {
      isCurrent = false
    }
  }, [client, tableId, version])
  if (imports.error) return <RefusalLine error={imports.error} />
  // Draws nothing while the first read is under way, and likewise when the table has no imports.
  if (!imports.data?.length) return null
  return (
    <details className="text-footnote" data-recent-imports="">
      <summary className="text-callout">Recent imports</summary>
      <ul>
        {imports.data.map(
          ({ import_id, source_name, created_at, finished_at, rows_seen, rows_written, rows_refused }) => (
            <li key={import_id} className="border-t py-2 first:border-t-0">
              <div className="flex flex-wrap items-center gap-2">
                <span className="wrap-anywhere min-w-0">
                  {filledOr(source_name, 'Rows')}, {formatDateTime(created_at)}:{' '}
                  {finished_at ? `${rowsText(rows_written)} written` : `broke off after ${rowsText(rows_seen)}`}
                </span>
                {rows_refused > 0 && (
                  <Button
                    variant="quiet"
                    size="sm"
                    aria-expanded={open === import_id}
                    onClick={() => setOpen(open === import_id ? undefined : import_id)}
                  >
                    {rowsText(rows_refused)} refused
                  </Button>
                )}
              </div>
              {open === import_id && <Report importId={import_id} />}
            </li>
          ),
        )}
      </ul>
    </details>
  )
}
