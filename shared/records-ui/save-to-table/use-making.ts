import type { RecordsError } from '@quendal/records'
import type { ImportCounts, ImportOutcome } from '@quendal/records/client/writes/imports'
import { useRef, useState } from 'react'
import { useImportStop } from '../import-panel'
import { runImport, writtenPlaces } from '../import-runs'
import { useRecordsClient } from '../reads'
import { ownRefusalFromThrown } from '../refusals'
import { type Making, makeTable, makingAfter, type NewTable } from './make-table'

type MakingPhase = 'ready' | 'making' | 'writing' | 'done'

interface State {
  readonly phase: MakingPhase
  readonly error?: RecordsError | undefined
  readonly made?: Extract<Making, { at: 'made' }>
  readonly notKept: boolean
  /** How many rows the store has been sent. */
  readonly sent: number
  /** The store has not answered for a while. */
  readonly isSilent: boolean
  /** What became of the rows, with their places among all that were found. */
  readonly outcomes: readonly (ImportOutcome & { readonly line: number })[]
}

const BEFORE: State = { phase: 'ready', notKept: false, isSilent: false, sent: 0, outcomes: [] }

/** The making of a new table. It draws nothing. */
export function useMaking(onSaved?: (tableId: string, how: 'new') => void) {
  const client = useRecordsClient()
  const [state, setState] = useState(BEFORE)
  const told = useRef<string>(undefined)
  const update = (patch: Partial<State>) => setState((now) => ({ ...now, ...patch }))
  const notKept = () => update({ notKept: true })
  const lines = useRef<readonly number[]>([])
  const stop = useImportStop()
  const silence = (isSilent: boolean) => {
    stop.silence(isSilent)
    update({ isSilent })
  }
  const progress = ({ rows_seen }: ImportCounts, outcomes: readonly ImportOutcome[]) =>
    setState((now) => ({
      ...now,
      sent: rows_seen,
      outcomes: [...now.outcomes, ...outcomes.map((one) => ({ ...one, line: lines.current[one.row - 1] ?? one.row }))],
    }))

  /** Answers false when something has failed, which the dialog then tells. */
  function settle(making: Making): boolean {
    const sentence = making.at === 'made' ? making.sentence : making.error.message
    stop.tellIfGone({ sentence, isPartial: making.at === 'refused' || Boolean(making.error ?? making.rest) })
    if (making.at === 'refused') {
      update({ phase: 'ready', error: making.error })
      return false
    }
    update({ phase: 'done', made: making, ...(making.error && { error: making.error }) })
    if (!making.isEmpty && told.current !== making.tableId) {
      told.current = making.tableId
      onSaved?.(making.tableId, 'new')
    }
    return !making.error
  }

  return {
    ...state,
    isBusy: state.phase === 'making' || state.phase === 'writing',
    async make(table: NewTable): Promise<boolean> {
      const { rows, leftOut = [] } = table.saved
      lines.current = writtenPlaces({ leftOut }, rows.length).map((place) => place + 1)
      setState({ ...BEFORE, phase: 'making' })
      const report = {
        writing: () => update({ phase: 'writing' }),
        failed: (error: RecordsError) => update({ error }),
        notKept,
        progress,
        silence,
        stop: stop.begin(),
      }
      return settle(await makeTable(client, table, report))
    },
    /** Gives up a request without an answer. */
    stop: stop.stop,
    /** Sends the rows that are still to come, or those that were refused. */
    async goOn(): Promise<boolean> {
      const { rest, refused, name = '' } = state.made ?? {}
      if (!rest) return true
      const run = { ...rest, stop: stop.begin() }
      lines.current = writtenPlaces(run.arrangement, run.rows.length).map((place) => place + 1)
      update({ phase: 'writing', error: undefined, ...(refused && { sent: 0, outcomes: [] }) })
      const columns = Object.keys(run.mapping).length
      try {
        return settle(makingAfter(await runImport(client, { ...run, onNotKept: notKept }), run, name, columns))
      } catch (error) {
        update({ phase: 'done', error: ownRefusalFromThrown(error, 'The rows could not be written.') })
        return false
      }
    },
  }
}
