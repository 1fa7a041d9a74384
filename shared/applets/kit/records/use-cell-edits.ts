import { rowWriterOf } from '@quendal/data/query'
import { EditSessions } from '@quendal/data-table/model/editing/edit-sessions'
import type { EditingSettings } from '@quendal/data-table/model/settings/editing-settings'
import { writeRebased } from '@quendal/records-ui/versioned-writes'
import { useMemo } from 'react'
import { withWriteLimits } from '../../jobs/write-limit'
import { type FrameCore, useFrame } from '../frame/context'
import { useAliasSource } from '../rows/use-rows'
import type { TableRow } from './rows-table'

/** A pasted block may change hundreds of rows. */
const WRITES_AT_ONCE = 8

type VersionedRow = TableRow & { readonly _version?: number }

const sessionsByFrame = new WeakMap<FrameCore['whenGone'], Map<string, EditSessions>>()

/** What isn't saved yet outlasts a look at another page of the applet. */
function sessionsIn({ whenGone }: FrameCore, tableId: string): EditSessions {
  const byTable = sessionsByFrame.get(whenGone) ?? new Map<string, EditSessions>()
  sessionsByFrame.set(whenGone, byTable)
  const known = byTable.get(tableId)
  if (known) return known
  const sessions = new EditSessions()
  byTable.set(tableId, sessions)
  whenGone.add(() => sessions.end())
  return sessions
}

/**
 * Saves what people change in the cells of a source. Two who change different values of one row both keep theirs; of one
 * value, the later person is told, and decides.
 */
export function useCellEdits(alias: string, tableId: string): EditingSettings<TableRow> {
  const frame = useFrame()
  const { queryClient } = frame
  const sessions = sessionsIn(frame, tableId)
  const source = useAliasSource(alias)
  return useMemo(() => {
    const writer = rowWriterOf(queryClient, withWriteLimits(source))
    /** As they were saved here last. A table may still hold an older copy, of a row that has left its list. */
    const saved = new Map<string, VersionedRow>()

    async function save(id: string, patch: Readonly<Record<string, unknown>>, shown: VersionedRow | undefined) {
      const last = saved.get(id)
      const seen = last && (last._version ?? 0) > (shown?._version ?? 0) ? last : shown
      const result = await writeRebased({ id, patch, version: seen?._version, seen: seen ?? {} }, (baseVersion) =>
        writer.update(id, patch, { baseVersion }),
      )
      if (!result.ok) throw new Error(result.error.message, { cause: result.error })
      saved.set(id, result.data)
    }
    return {
      enabled: true,
      autoSave: true,
      sessions,
      async onSave(changes, rows) {
        const shown = new Map(rows.map((row) => [row._id, row]))
        const waiting = Object.entries(changes)
        while (waiting.length > 0) {
          await Promise.all(waiting.splice(0, WRITES_AT_ONCE).map(([id, patch]) => save(id, patch, shown.get(id))))
        }
      },
    }
  }, [queryClient, source, sessions])
}
