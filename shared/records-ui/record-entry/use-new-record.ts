import type { RecordsClient, RecordsError } from '@quendal/records'
import { useLayoutEffect, useRef, useState } from 'react'
import { ownRefusal } from '../refusals'
import type { TargetTable } from './use-target-table'

/** Adds a record that so far has only a name. */
export function useNewRecord(
  client: RecordsClient,
  { table }: TargetTable,
  onAdded: (id: string, name: string) => void,
  onRefused: () => void,
) {
  const [isNaming, setNaming] = useState(false)
  const [isCreating, setCreating] = useState(false)
  const [problem, setProblem] = useState<RecordsError>()
  // A state would let a second press through, which comes before the next draw.
  const isRunning = useRef(false)
  // What was picked while the record was written must stay, and nothing is picked once the entry has gone.
  const latest = useRef<typeof onAdded>(undefined)
  useLayoutEffect(() => {
    latest.current = onAdded
    return () => {
      latest.current = undefined
    }
  })

  function refusalBefore(): RecordsError | undefined {
    if (!table) return ownRefusal('unreachable', 'Still reading that Table.', 'Try again in a moment.')
    if (table.title_field) return undefined
    return ownRefusal(
      'not_supported',
      `${table.name?.trim() || 'A table'} has no column that names a record yet, so a new one would have nothing to show here.`,
      "A table admin picks its title column in that table's settings.",
    )
  }

  async function create(typed: string): Promise<void> {
    const name = typed.trim()
    if (!name || isRunning.current) return
    const refusal = refusalBefore()
    setProblem(refusal)
    if (refusal || !table?.title_field) return
    isRunning.current = true
    setCreating(true)
    const written = await client.recordWrite({ table_id: table.id, data: { [table.title_field]: name } })
    isRunning.current = false
    setCreating(false)
    if (!written.ok) {
      setProblem(written.error)
      // Where only the answer was lost, the record is there, and must be found before it is added twice.
      return onRefused()
    }
    setNaming(false)
    latest.current?.(String(written.data), name)
  }

  return { isNaming, setNaming, isCreating, problem, forgetProblem: () => setProblem(undefined), create }
}
