/*
 * Draws sample graphs on the library's canvas, with a card and a curved line registered as the
 * kinds that nodes and edges name. Two builders make the graphs, one from text and one by count,
 * and put each node at 0, 0, so the places are left to the arrangement. The component keeps the
 * nodes in state and hands them to the arrangement hook, whose nodes and handlers go on to the
 * canvas. Changes come back through the hook into the same state. Under a name, the arrangement is
 * read from and written to localStorage.
 */
import type { GraphArrangementOptions } from '@quendal/diagrams/graph-canvas/arrangement/arrangement'
import type { ArrangementStore } from '@quendal/diagrams/graph-canvas/arrangement/record'
import { useGraphArrangement } from '@quendal/diagrams/graph-canvas/arrangement/use-graph-arrangement'
import { GraphCanvas, type GraphCanvasProps } from '@quendal/diagrams/graph-canvas/canvas/graph-canvas'
import type { EdgeFace } from '@quendal/diagrams/graph-canvas/edit-marks/with-edge-edit-mark'
import type { NodeFace } from '@quendal/diagrams/graph-canvas/edit-marks/with-edit-marks'
import { createKindRegistry } from '@quendal/diagrams/graph-canvas/kinds/create-kind-registry'
import { EdgeLabel } from '@quendal/diagrams/graph-canvas/lines/edge-label'
import { edgeLineStyle } from '@quendal/diagrams/graph-canvas/lines/edge-line-style'
import { ArrowheadsContext } from '@quendal/diagrams/graph-canvas/lines/line-arrival'
import { GraphContextMenu } from '@quendal/diagrams/graph-canvas/menus/graph-context-menu'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { BaseEdge, type Edge, getBezierPath, Handle, type Node, Position } from '@xyflow/react'
import { useContext, useEffect, useRef, useState } from 'react'

/**
 * Lines arrive at the left handle and leave at the right one, which fits the default arrangement,
 * flow-right. The second row falls back only on null or undefined, so an empty line stays empty.
 */
const Card: NodeFace = ({ data, selected }) => (
  <div
    dir="auto"
    className={`w-48 rounded-lg border bg-card px-3 py-2 text-callout shadow-sm ${selected ? 'ring-2 ring-primary' : ''}`}
  >
    <Handle type="target" position={Position.Left} />
    <p className="truncate">{data.label}</p>
    <p className="truncate text-footnote text-muted-foreground">{data.line ?? 'A box of the sample'}</p>
    <Handle type="source" position={Position.Right} />
  </div>
)

/**
 * What is left in ends after the named props are the coordinates and sides that the curve is
 * worked out from.
 */
const Line: EdgeFace = ({ id, label, selected, data, ...ends }) => {
  // The first three results are the path and the point for the label; the offsets after them are
  // not needed.
  const [path, x, y] = getBezierPath(ends)
  // Where the context holds no set, this is undefined and the line is drawn without a head.
  const hasHead = useContext(ArrowheadsContext)?.has(id)
  return (
    <>
      <BaseEdge
        id={id}
        path={path}
        style={edgeLineStyle({ tone: data?.tone, selected })}
        markerEnd={hasHead ? 'url(#sample-arrow)' : undefined}
      />
      <EdgeLabel id={id} path={path} x={x} y={y} label={label} open={selected} />
    </>
  )
}

/**
 * Lines point to this marker by its id, so the id must agree with the url in Line. The svg has no
 * size and takes no room. The tip of the triangle is at 9, 5, the same as refX and refY, so it
 * touches the end of the line.
 */
const Arrow = () => (
  <svg width={0} height={0} className="absolute" aria-hidden>
    <defs>
      <marker id="sample-arrow" viewBox="0 0 10 10" refX={9} refY={5} markerWidth={7} markerHeight={7} orient="auto">
        <path d="M0 1 L9 5 L0 9 Z" className="fill-muted-foreground" />
      </marker>
    </defs>
  </svg>
)

/**
 * Made once for the module, so the canvas gets the same registry in every render.
 */
const SAMPLE_KINDS = createKindRegistry()
// The type must equal the one that graphOf and treeOf write into their nodes; the same holds for
// the edges and 'line' below.
SAMPLE_KINDS.registerNodeKind({ type: 'card', Card, useName: ({ data }) => String(data.label) })
SAMPLE_KINDS.registerEdgeKind({ type: 'line', Edge: Line, marker: Arrow })

export interface SampleGraph {
  readonly nodes: readonly Node[]
  readonly edges: readonly Edge[]
}

/** `a > b: label, c` is a line of the text: the box a leads to b and c. */
export function graphOf(text: string): SampleGraph {
  // From "a > b: label, c" come two edges, a to b with the label and a to c with none.
  const edges = text
    .trim()
    .split('\n')
    .flatMap((line) => {
      // A line without > has no targets and its one edge is filtered out below, so a box must be
      // part of some pair to appear.
      const [source = '', targets = ''] = line.split('>').map((part) => part.trim())
      return targets.split(',').map((end) => {
        // A comma or a colon ends a label: "b: 8:00" gives the label 8.
        const [target = '', label] = end.split(':').map((part) => part.trim())
        return { source, target, label }
      })
    })
    .filter(({ target }) => target)
  // The set keeps the order of first mention and gives a box one node, however many lines name it.
  const names = new Set(edges.flatMap(({ source, target }) => [source, target]))
  // An edge's id is made of its two names, so a pair belongs in the text only once.
  return {
    nodes: [...names].map((name) => ({ id: name, type: 'card', position: { x: 0, y: 0 }, data: { label: name } })),
    edges: edges.map((edge) => ({ ...edge, id: `${edge.source} > ${edge.target}`, type: 'line' })),
  }
}

/** A tree of so many boxes, each with up to so many below it. */
export function treeOf(count: number, below: number): SampleGraph {
  // Ids count from 0 and names from 1: the root has the id 0 and is called Team 1.
  const name = (at: number) => `Team ${at + 1}`
  // Boxes fill the tree level by level. With 3 below each, boxes 1 to 3 hang under 0, and box 4,
  // where at is 3, hangs under 1. The number below must be at least 1, as it is the divisor.
  return {
    nodes: Array.from({ length: count }, (_, at) => ({
      id: `${at}`,
      type: 'card',
      position: { x: 0, y: 0 },
      data: { label: name(at) },
    })),
    edges: Array.from({ length: count - 1 }, (_, at) => ({
      id: `to ${at + 1}`,
      type: 'line',
      source: `${Math.floor(at / below)}`,
      target: `${at + 1}`,
    })),
  }
}

/** Keeps arrangements in the page's storage, as a host would. */
const storeUnder = (name: string): ArrangementStore => ({
  read: () => storedJson(pageStorage('localStorage'), `gallery.graph.${name}`),
  // Without a storage nothing is written and nothing is thrown. The key must stay the same as in
  // read.
  write: (record) => pageStorage('localStorage')?.setItem(`gallery.graph.${name}`, JSON.stringify(record)),
})

interface GraphSampleProps extends SampleGraph {
  /** Under this name the arrangement is kept. */
  readonly name?: string
  /**
   * In pixels, as React reads a bare number in a style.
   */
  readonly height?: number
  readonly arrangement?: Partial<GraphArrangementOptions>
  /**
   * These win over the sample's own props, except for the toolbar and the overlays, which the
   * arrangement fills.
   */
  readonly canvas?: Partial<GraphCanvasProps>
}

/** A host with boxes of its own, as simple as can be. */
export function GraphSample({
  nodes: given,
  edges,
  name,
  height = 420,
  arrangement: options,
  canvas,
}: GraphSampleProps) {
  const [nodes, setNodes] = useState(given)
  // Compared by identity: a caller that builds a new graph in each render puts the nodes back to
  // the given ones every time. Keep the graph in a constant or a memo.
  useEffect(() => setNodes(given), [given])
  // The function runs only on mount, so the hook gets the same store in every render.
  const [store] = useState(() => (name === undefined ? undefined : storeUnder(name)))
  const frame = useRef<HTMLDivElement>(null)
  const arrangement = useGraphArrangement({
    nodes,
    edges,
    own: { id: 'own', label: 'As drawn' },
    defaultArrangement: 'flow-right',
    store,
    storeKey: name,
    opening: { settled: true },
    folds: { initial: () => [] },
    // Read through a function because the ref is null until the frame is in the page.
    frameOf: () => frame.current,
    // The changes are applied to a copy, so the array in the state, which may be the caller's own,
    // is left as it was.
    onNodesChange: (changes) => setNodes((last) => changes.applyTo([...last])),
    ...options,
  })
  return (
    <div ref={frame} className="w-full overflow-hidden rounded-lg border bg-background" style={{ height }}>
      <GraphCanvas
        registry={SAMPLE_KINDS}
        nodes={arrangement.nodes}
        edges={edges}
        onNodesChange={arrangement.onNodesChange}
        minZoom={arrangement.minZoom}
        density={arrangement.density}
        folded={arrangement.folded}
        onFoldedChange={arrangement.onFoldedChange}
        onFoldControls={arrangement.onFoldControls}
        refitOnFold={false}
        onMoveStart={arrangement.onMoveStart}
        onMoveEnd={arrangement.onMoveEnd}
        menu={GraphContextMenu}
        {...canvas}
        chrome={{ ...canvas?.chrome, toolbar: { groups: [arrangement.group()] } }}
        slots={{ ...canvas?.slots, overlays: arrangement.fitLayer }}
      />
    </div>
  )
}
