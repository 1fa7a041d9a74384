import type { RecordsClient, RecordsError } from '@quendal/records'
import { useRef, useState } from 'react'
import { ownRefusal } from '../refusals'
import type { TargetTable } from './use-target-table'

/** Adds a record that so far has only a name. */
export function useNewRecord(
  client: RecordsClient,
  { table }: TargetTable,
  onAdded: (id: string, name: string) => void,
) {
  const [isNaming, setNaming] = useState(false)
  const [isCreating, setCreating] = useState(false)
  const [problem, setProblem] = useState<RecordsError>()
  // A state would let a second press through, which comes before the next draw.
  const isRunning = useRef(false)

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
    if (!written.ok) return setProblem(written.error)
    setNaming(false)
    onAdded(String(written.data), name)
  }

  return { isNaming, setNaming, isCreating, problem, forgetProblem: () => setProblem(undefined), create }
}
