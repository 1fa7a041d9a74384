/*
 * Shows diagrams in three states: with a run marked on them, open for editing, and arriving as a
 * stream of text. Each example has its own component or props and shares only the samples.
 */
import { Button } from '@quendal/design-system/control-button'
import DiagramArtifact from '@quendal/diagrams/diagram-artifact'
import InteractiveDiagramBlock from '@quendal/diagrams/diagram-block'
import { GraphContextMenu } from '@quendal/diagrams/graph-canvas/menus/graph-context-menu'
import { registerKindHost } from '@quendal/rich-content/host'
import { useState } from 'react'
import { Example } from '../../example'
import { ORDER_FLOW, SYSTEM_GROUPS } from '../../samples/diagrams'
import { useStream } from '../../samples/use-stream'

export const title = 'Diagrams: edited, running and arriving'

registerKindHost({ unifiedBlocks: true, graphMenu: GraphContextMenu })

/**
 * The keys are meant to match node ids of ORDER_FLOW. The const assertion keeps each status as a
 * literal type instead of a string.
 */
const RUN = new Map([
  ['order', { status: 'done' }],
  ['stock', { status: 'running', current: true }],
  ['pack', { status: 'pending' }],
  ['more', { status: 'skipped' }],
  ['send', { status: 'warning', picked: true }],
  ['end', { status: 'failed' }],
] as const)

/**
 * The sample is only the start value. Each change comes back through onDiagramChange into the
 * state, so the block always gets its latest diagram.
 */
function Edited() {
  const [diagram, setDiagram] = useState(SYSTEM_GROUPS)
  return <InteractiveDiagramBlock diagram={diagram} defaultEditing onDiagramChange={setDiagram} />
}

/**
 * Made once at module level, so the stream gets the same text at each render.
 */
const TEXT = JSON.stringify(ORDER_FLOW)

/**
 * The raw text goes on as far as it has arrived, so the artifact gets JSON that may break off
 * anywhere.
 */
function Arriving() {
  const { arrived, streams, start } = useStream(TEXT, 60)
  return (
    <>
      <Button onClick={start}>Let it arrive</Button>
      <div className="w-full">
        <DiagramArtifact raw={arrived} isStreamActive={streams} />
      </div>
    </>
  )
}

export default () => (
  <>
    <Example title="Something runs through it" className="block">
      <InteractiveDiagramBlock diagram={ORDER_FLOW} runStatus={RUN} />
    </Example>
    <Example title="Edited" className="block">
      <Edited />
    </Example>
    <Example title="Piece by piece">
      <Arriving />
    </Example>
  </>
)
