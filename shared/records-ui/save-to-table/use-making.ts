import type { RecordsError, RecordTable } from '@quendal/records'
import { useRef, useState } from 'react'
import { runImport } from '../import-runs'
import { useRecordsClient } from '../reads'
import { ownRefusalFromThrown } from '../refusals'
import { type Making, makeTable, makingAfter, type NewTable } from './make-table'

export type MakingPhase = 'ready' | 'making' | 'writing' | 'done'

interface State {
  readonly phase: MakingPhase
  readonly error?: RecordsError | undefined
  readonly made?: Extract<Making, { at: 'made' }>
  readonly notKept: boolean
}

/** The making of a new table. It draws nothing. */
export function useMaking(onSaved?: (tableId: string, how: 'new') => void) {
  const client = useRecordsClient()
  const [state, setState] = useState<State>({ phase: 'ready', notKept: false })
  const told = useRef<string>(undefined)
  const update = (patch: Partial<State>) => setState((now) => ({ ...now, ...patch }))
  const notKept = () => update({ notKept: true })

  function settle(making: Making): void {
    if (making.at === 'refused') {
      update({ phase: 'ready', error: making.error })
      return
    }
    update({ phase: 'done', made: making, ...(making.error && { error: making.error }) })
    if (making.isEmpty || told.current === making.tableId) return
    told.current = making.tableId
    onSaved?.(making.tableId, 'new')
  }

  return {
    ...state,
    isBusy: state.phase === 'making' || state.phase === 'writing',
    async make(table: NewTable, tables: readonly RecordTable[]): Promise<void> {
      update({ phase: 'making', error: undefined, notKept: false })
      const report = {
        writing: () => update({ phase: 'writing' }),
        failed: (error: RecordsError) => update({ error }),
        notKept,
      }
      settle(await makeTable(client, table, tables, report))
    },
    /** Sends the rows that are still to come. */
    async goOn(): Promise<void> {
      const { rest: run, name = '' } = state.made ?? {}
      if (!run) return
      update({ phase: 'writing', error: undefined })
      const columns = Object.keys(run.mapping).length
      try {
        settle(makingAfter(await runImport(client, { ...run, onNotKept: notKept }), run, name, columns))
      } catch (error) {
        update({ phase: 'done', error: ownRefusalFromThrown(error, 'The rows could not be written.') })
      }
    },
  }
}
