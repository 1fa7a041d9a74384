import { onPersonChange } from '@quendal/auth/custody/person-change'
import { ArchiveGlyph } from '@quendal/icons/glyphs'
import { isUuid } from '@quendal/kit/format'
import { fieldOf } from '@quendal/kit/unknown-value'
import { useMemo } from 'react'
import { Drawn, Loading, NotDrawn, type TellState } from './hole-outcome'
import type { RenderBlockRenderers, SourceState } from './renderers'
import { SharedReads, useSharedRead } from './shared-reads'

const sources = new SharedReads<SourceState>(() => true)
const unchecked = (): SourceState => ({ state: 'unchecked' })

type SourceReader = NonNullable<RenderBlockRenderers['readSourceState']>
const readers = new WeakMap<SourceReader, (id: string) => Promise<SourceState>>()

/** One function for each of the host's, so that all holes share its answers. */
function readerOf(readSourceState: SourceReader): (id: string) => Promise<SourceState> {
  const reader =
    readers.get(readSourceState) ??
    ((id) => Promise.try(() => readSourceState({ type: 'workflow_run', id })).catch(unchecked))
  readers.set(readSourceState, reader)
  return reader
}

onPersonChange(() => sources.forget({ isOthers: true }))

interface RunHoleProps extends Pick<RenderBlockRenderers, 'readSourceState'> {
  id: string
  useRunView: NonNullable<RenderBlockRenderers['useRunView']>
  renderRun: NonNullable<RenderBlockRenderers['renderRun']>
  onState: TellState
}

/** A run as it goes on. The host's hook may not change during its life. */
export function RunHole({ id, useRunView, renderRun, readSourceState, onState }: RunHoleProps) {
  const run = useRunView(id)
  const named = run.status === 'ready' ? fieldOf(run.view, 'workflowRunId') : undefined
  const sourceId = typeof named === 'string' && isUuid(named.trim()) ? named.trim() : undefined
  const reader = useMemo(() => readSourceState && readerOf(readSourceState), [readSourceState])
  const source = useSharedRead(sources, reader, sourceId, unchecked)

  if (run.status === 'loading') return <Loading />
  if (run.status === 'refused') return <NotDrawn onState={onState} sentence={run.sentence} />
  return <Drawn onState={onState}>{source?.state === 'archived' ? <ArchivedRun /> : renderRun(run.view)}</Drawn>
}

const ArchivedRun = () => (
  <div data-placed-state="archived">
    <p
      data-state="archived"
      data-placed-source="workflow_run"
      className="flex items-center gap-1.5 text-callout text-label-secondary"
    >
      <ArchiveGlyph aria-hidden className="size-3" />
      This run was archived.
    </p>
  </div>
)
