/*
 * Shows visual maps of each sample type, and in special conditions: with a run and a selection,
 * arriving, empty, with awkward content, and as an artifact. Picked and Arriving hold the only
 * state here; the other maps get fixed values.
 */
import { Button } from '@quendal/design-system/control-button'
import { GraphContextMenu } from '@quendal/diagrams/graph-canvas/menus/graph-context-menu'
import { VisualMap } from '@quendal/diagrams/visual-map'
import VisualMapArtifact from '@quendal/diagrams/visual-map/artifact'
import { parseJson } from '@quendal/kit/parse-json'
import { registerKindHost } from '@quendal/rich-content/host'
import { useMemo, useState } from 'react'
import { Example } from '../../example'
import { MAPS } from '../../samples/maps'
import { useStream } from '../../samples/use-stream'

export const title = 'Visual maps'

// Runs while the module loads, before the maps are rendered. The member app supplies a hook that
// always answers true.
registerKindHost({ unifiedBlocks: true, graphMenu: GraphContextMenu, app: { useIsAdminDebugger: () => true } })

const STATUS = { shop: 'done', orders: 'running', stock: 'failed', queue: 'skipped' }

/**
 * The selection goes round through the state: a pick reports a node, whose id comes back as
 * selectedNodeId. A pick without a node stores null and so clears the selection.
 */
function Picked() {
  const [id, setId] = useState<string | null>('orders')
  return (
    <VisualMap
      value={MAPS.workflow}
      nodeStatus={STATUS}
      currentNodeId="orders"
      nodeTone={{ carrier: 'teal' }}
      toneLegend={{ teal: 'Of another company' }}
      selectedNodeId={id}
      onNodePick={(node) => setId(node?.id ?? null)}
    />
  )
}

const TEXT = JSON.stringify(MAPS.lifecycle)

function Arriving() {
  const { arrived, streams, start } = useStream(TEXT, 40)
  // Text that breaks off may yield no value, and an empty object then takes its place, so the map
  // always gets something to read. The memo keeps the same object until more text arrives.
  const value = useMemo(() => parseJson(arrived) ?? {}, [arrived])
  return (
    <>
      <Button onClick={start}>Let it arrive</Button>
      <div className="w-full">
        <VisualMap value={value} streaming={streams} />
      </div>
    </>
  )
}

/**
 * The first label is markup that would load a picture if it were inserted unescaped. Its id and
 * type are 'constructor', a name that each plain object inherits, so a lookup in such an object
 * finds a function instead of nothing. The second label is 504 letters without a break.
 */
const HOSTILE = {
  type: 'workflow',
  spec: {
    meta: { title: '<script>alert(1)</script>' },
    nodes: [
      { id: 'constructor', label: '</text><image href="https://elsewhere.example/pixel.png"/>', type: 'constructor' },
      { id: 'b', label: 'Donaudampfschifffahrt'.repeat(24) },
    ],
    edges: [{ from: 'constructor', to: 'b' }],
  },
}

/**
 * The filter drops 'workflow' because the first example already draws that map.
 */
export default () => (
  <>
    <Example title="Something runs through it" className="block">
      <Picked />
    </Example>
    {Object.entries(MAPS)
      .filter(([type]) => type !== 'workflow')
      .map(([type, map]) => (
        <Example key={type} title={`Type "${type}"`} className="block">
          <VisualMap value={map} />
        </Example>
      ))}
    <Example title="Piece by piece">
      <Arriving />
    </Example>
    <Example title="Nothing to draw" className="block">
      <VisualMap value={{ type: 'workflow', spec: { nodes: [] }, verified: true }} />
    </Example>
    <Example title="Hostile" className="block">
      <VisualMap value={HOSTILE} />
    </Example>
    <Example title="As an artifact, to be arranged" className="block">
      <VisualMapArtifact data={MAPS.workflow} />
    </Example>
  </>
)
