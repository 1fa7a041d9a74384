import { formatCount } from '@quendal/kit/format'
import { inQuotes } from '@quendal/kit/text-direction'
import { useRef } from 'react'
import { type ImportEnd, keptImport, NO_ANSWER, refusedBefore, stoppedImport } from '../import-runs'
import { ownRefusalFromThrown } from '../refusals'
import { rowsToWrite } from './arrange-rows'
import type { ImportJob } from './import-job'
import { performImport } from './perform-import'
import type { ArrangedImport } from './use-arranged-rows'
import { type KeptImportState, NO_RESULTS } from './use-import-state'
import { useImportStop } from './use-import-stop'
import type { ImportTarget } from './use-import-target'
import type { SentColumns } from './use-sent-columns'
import { rowsText } from './words'

/** What has become of the rows, for somebody who has closed the panel. */
function wordsOf(end: ImportEnd, total: number): string {
  if (end.at === 'finished') return end.sentence
  if (end.at === 'already') return end.message
  return 'counts' in end ? `${formatCount(end.counts.rows_seen)} of ${rowsText(total)} are in.` : end.error.message
}

interface ImportRunOptions {
  readonly target: ImportTarget
  readonly kept: KeptImportState
  readonly arranged: ArrangedImport
  readonly columns: SentColumns
  /** Only rows that were refused before are sent, and none of them is in yet. */
  readonly sendsRefused: boolean
  /** All that the panel has decided; nothing while the rows are still read. */
  job(isOnceMore: boolean): ImportJob | undefined
  onRunning?: ((isRunning: boolean) => void) | undefined
  onWrote?: ((written: number) => void) | undefined
}

/** Runs the import, and says what has come of it. */
export function useImportRun(options: ImportRunOptions) {
  const { target, kept, columns, sendsRefused, onRunning, onWrote } = options
  const { client, table, fields } = target
  const { state, update, choose, report } = kept
  const { facts, stopped, results } = state
  const { arranged, arrangement, total } = options.arranged

  const stop = useImportStop()
  const work = useRef<Promise<boolean>>(undefined)
  const settled = useRef({ written: 0, total: 0 })

  const tellIfGone = (words: string, isPartial: boolean) =>
    stop.tellIfGone({ sentence: `${inQuotes(table.data?.name || 'Untitled')}: ${words}`, isPartial })

  async function run(isOnceMore: boolean): Promise<boolean> {
    const job = options.job(isOnceMore)
    if (!job) return true
    const signal = stop.begin()
    const sent = rowsToWrite(arranged, arrangement)
    settled.current = { written: 0, total }
    update({
      // Many rows take a moment to be made ready. Meanwhile nothing may change under them.
      phase: 'reading',
      error: undefined,
      results: stopped && !sendsRefused ? { ...results, end: undefined } : NO_RESULTS,
    })
    try {
      const end = await performImport(
        client,
        { ...job, stop: signal },
        {
          phase: (next) => update({ phase: next }),
          mapped: (next) => choose({ mapping: next }),
          matched: columns.keepNames,
          columnsAdded: (columnsAdded) => report({ columnsAdded }),
          setAside: (setAside) => report({ setAside }),
          progress: (counts, outcomes) => {
            settled.current = { written: counts.rows_written, total }
            report((now) => ({
              counts,
              outcomes: [
                ...now.outcomes,
                ...outcomes.map((outcome) => ({ ...outcome, line: sent[outcome.row - 1]?.line ?? outcome.row })),
              ],
            }))
          },
          notKept: () => report({ notKept: true }),
          silence(isSilent) {
            stop.silence(isSilent)
            update({ isSilent })
          },
        },
      )
      await settle(end)
      tellIfGone(wordsOf(end, total), end.at !== 'already' && !(end.at === 'finished' && end.counts.rows_refused === 0))
      return !('error' in end)
    } catch (thrown) {
      const error = ownRefusalFromThrown(thrown, 'The import stopped.', 'Try again in a moment.')
      update({ phase: 'ready', error })
      tellIfGone(error.message, true)
      return false
    }
  }

  async function settle(end: ImportEnd): Promise<void> {
    fields.reload()
    switch (end.at) {
      case 'not-begun':
        return update({ phase: 'ready', error: end.error })
      case 'broke-off': {
        // A service that doesn't answer is not asked again until the person goes on.
        const read = facts && end.error !== NO_ANSWER ? await stoppedImport(client, facts) : undefined
        // Without a network, at least the rows stay as they are arranged.
        const before = facts && keptImport(facts)
        const left = read?.ok ? read.data : before && { ...before, counts: end.counts }
        update({ phase: 'ready', error: end.error, stopped: left, refused: undefined })
        return
      }
      case 'unfinished':
        report({ end })
        return update({ phase: 'done', error: end.error })
      case 'finished':
        report({ end, counts: end.counts })
        update({ phase: 'done', stopped: undefined, refused: facts && refusedBefore(facts) })
        onWrote?.(end.counts.rows_written)
        return
      case 'stopped': {
        const left = facts && keptImport(facts)
        report({ end })
        return update({ phase: 'done', stopped: left && { ...left, counts: end.counts }, refused: undefined })
      }
      case 'already':
        report({ end })
        return update({ phase: 'done', stopped: undefined, refused: facts && refusedBefore(facts) })
    }
  }

  return {
    /** Answers false when the import has failed. The panel then says why, so the press of a button has only to fail. */
    runImport(again = false): Promise<boolean> {
      onRunning?.(true)
      work.current = run(again).finally(() => onRunning?.(false))
      return work.current
    },
    /** The batch that is on its way still lands. Answers what the import has come to. */
    async stopImport(): Promise<{ written: number; total: number }> {
      stop.stop()
      await work.current
      return settled.current
    },
  }
}
