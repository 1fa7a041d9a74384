import { recordOf } from '@quendal/data/stored-values'

const NAMES = ['field_id', 'label', 'table_id', 'table'] as const

/** The store puts it into a cell whose value would come from something that is archived. */
export interface SourceArchivedMarker extends Partial<Record<(typeof NAMES)[number], string>> {
  readonly __unavailable: 'source_archived'
  readonly reads: 'column' | 'link'
}

export function sourceArchivedMarker(value: unknown): SourceArchivedMarker | undefined {
  const stored = recordOf(value)
  if (stored.__unavailable !== 'source_archived') return undefined
  const named = NAMES.map((name) => [name, stored[name]]).filter(([, text]) => text && typeof text === 'string')
  return {
    __unavailable: 'source_archived',
    reads: stored.reads === 'column' ? 'column' : 'link',
    ...Object.fromEntries(named),
  }
}
