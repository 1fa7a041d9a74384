import { sha256Of } from '@quendal/kit/sha-256'
import { useEffect, useRef } from 'react'
import { type ImportFacts, stoppedImport } from '../import-runs'
import { ownRefusalFromThrown } from '../refusals'
import { flaggedRows } from './arrange-rows'
import { keptChoices } from './kept-choices'
import { type ImportSource, planOf, sampledColumns } from './plan'
import { begunMapping, startingMapping } from './title-column'
import { type KeptImportState, NO_CHOICES } from './use-import-state'
import type { ImportTarget } from './use-import-target'

/**
 * Reads where the store would put each column, and whether these rows were brought here before. It does so once, as soon
 * as the table is known; what it answers reads them again.
 */
export function useImportPlan(
  { tableId, source }: { readonly tableId: string; readonly source: ImportSource },
  { client, table, fields }: ImportTarget,
  { readAnew, update }: KeptImportState,
): () => Promise<void> {
  const { parsed, text } = source
  const person = client.config.actor?.user_id

  async function readPlan(): Promise<void> {
    readAnew()
    try {
      const facts: ImportFacts = { tableId, digest: await sha256Of(text), ...(person && { person }) }
      update({ phase: 'planning', facts })
      const [planned, before] = await Promise.all([
        client.importPlan({
          table_id: tableId,
          columns: sampledColumns(parsed, flaggedRows(parsed.rows, parsed.headers)),
        }),
        stoppedImport(client, facts),
      ])
      if (!planned.ok) return update({ phase: 'waiting', error: planned.error })
      if (!before.ok) return update({ phase: 'waiting', error: before.error })
      const plan = planOf(planned.data)
      update({
        phase: 'ready',
        plan,
        stopped: before.data,
        choices: {
          ...NO_CHOICES,
          ...(before.data?.choices && keptChoices(before.data.choices)),
          ...((before.data && begunMapping(plan, before.data)) ??
            startingMapping(plan, table.data, fields.data ?? [], parsed.rows)),
        },
      })
      // The fields may have been kept since before some of them were added.
      if (plan.fields.some(({ key }) => !fields.data?.some((field) => field.key === key))) fields.reload()
    } catch (error) {
      update({
        phase: 'waiting',
        error: ownRefusalFromThrown(error, 'These rows could not be read.', 'Try again in a moment.'),
      })
    }
  }

  const canRead = table.data !== undefined && fields.data !== undefined
  const readText = useRef<string>(undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the rows are read once, as soon as the table is known.
  useEffect(() => {
    if (!canRead || readText.current === text) return
    readText.current = text
    void readPlan()
  }, [canRead, text])
  return readPlan
}
