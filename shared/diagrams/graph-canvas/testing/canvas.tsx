// A canvas with plain boxes, for tests.
import type { Edge, Node } from '@xyflow/react'
import { BaseEdge, getStraightPath, Handle, Position } from '@xyflow/react'
import { useRef, useState } from 'react'
import { expect } from 'vitest'
import type { GraphArrangementOptions } from '../arrangement/arrangement'
import type { ArrangementStore } from '../arrangement/record'
import { useGraphArrangement } from '../arrangement/use-graph-arrangement'
import { GraphCanvas, type GraphCanvasProps } from '../canvas/graph-canvas'
import { createKindRegistry } from '../kinds/create-kind-registry'

/** The boxes that were drawn, in their order. */
export const drawn: string[] = []

/**
 * One registry serves all test canvases, so the kinds keep their identity from one render to the
 * next.
 */
const KINDS = createKindRegistry()
KINDS.registerNodeKind({
  type: 'box',
  // A label that isn't a string gives no name, though the card below still writes it out, or the
  // id where there is none.
  useName: ({ data }) => (typeof data.label === 'string' ? data.label : undefined),
  Card({ id, data }) {
    // Runs at each render of a card, so an id stands in the list as often as its box was drawn.
    // The list outlives a canvas; a test that counts must start from a known length.
    drawn.push(id)
    return (
      <div style={{ width: 120, height: 40 }}>
        <Handle type="target" position={Position.Left} />
        {String(data.label ?? id)}
        <Handle type="source" position={Position.Right} />
      </div>
    )
  },
})
KINDS.registerEdgeKind({
  type: 'line',
  // The ends are the coordinates that the canvas passes in; the first item of the result is the
  // path itself.
  Edge: ({ id, ...ends }) => <BaseEdge id={id} path={getStraightPath(ends)[0]} />,
})

interface TestGraph {
  readonly nodes: readonly Node[]
  readonly edges: readonly Edge[]
}

/** `ab` is a line from the box a to the box b. The boxes stand in a row, unless they are arranged. */
export function graphOf(lines: string): TestGraph {
  // Empty parts are dropped, so an empty text gives a graph without lines or boxes. "ab bc" gives
  // the boxes a, b and c, in the order they first occur, at x 0, 200 and 400.
  const edges = lines.split(' ').filter(Boolean)
  return {
    nodes: [...new Set(edges.join(''))].map((id, at) => ({
      id,
      type: 'box',
      position: { x: at * 200, y: 100 },
      data: {},
    })),
    edges: edges.map((id) => ({ id, type: 'line', source: id[0] ?? '', target: id[1] ?? '' })),
  }
}

/** Keeps what is written, as a database would. */
export function storeOf(value?: unknown): ArrangementStore & { value: unknown } {
  const store = {
    value,
    // Copied on the way out and on the way in, so that changing a record later doesn't change what
    // is kept. Both go through the store object, so a test may also set its value directly.
    read: () => structuredClone(store.value),
    write(record: unknown) {
      store.value = structuredClone(record)
    },
  }
  return store
}

interface TestCanvasProps extends TestGraph {
  readonly arrangement?: Partial<GraphArrangementOptions>
  readonly canvas?: Partial<GraphCanvasProps>
  readonly width?: number
  /** It has the tools that arrange it. */
  readonly tools?: boolean
}

/** Its boxes can be selected, moved and removed, and are arranged as the options say. */
export function TestCanvas({ nodes: given, edges, arrangement: options, canvas, width = 800, tools }: TestCanvasProps) {
  const [state, setState] = useState({ given, nodes: given })
  // New nodes from outside replace the state during the render, before anything is drawn with the
  // old ones. They are compared by identity: a caller that builds a new array at each render loses
  // what was moved or removed.
  if (state.given !== given) setState({ given, nodes: given })
  const frame = useRef<HTMLDivElement>(null)
  const arrangement = useGraphArrangement({
    nodes: state.nodes,
    edges,
    own: { id: 'own', label: 'Own' },
    // Builds on the last state, so that changes arriving together add up, and hands over a copy of
    // the array. The options follow it and can replace it.
    onNodesChange: (changes) => setState((last) => ({ ...last, nodes: changes.applyTo([...last.nodes]) })),
    ...options,
  })
  // The order of the props below matters: what the test passes for the canvas overrides what
  // stands before it, but the overlay slot is set last and stays with the arrangement.
  return (
    <div ref={frame} style={{ width, height: 400 }}>
      <GraphCanvas
        registry={KINDS}
        nodes={arrangement.nodes}
        edges={edges}
        onNodesChange={arrangement.onNodesChange}
        density={arrangement.density}
        folded={options?.folds && arrangement.folded}
        onFoldedChange={arrangement.onFoldedChange}
        onFoldControls={arrangement.onFoldControls}
        onMoveStart={arrangement.onMoveStart}
        onMoveEnd={arrangement.onMoveEnd}
        {...(tools && { chrome: { toolbar: { groups: [arrangement.group()] } } })}
        {...canvas}
        slots={{ ...canvas?.slots, overlays: arrangement.fitLayer }}
      />
    </div>
  )
}

export async function boxOf(id: string): Promise<HTMLElement> {
  const find = () => document.querySelector<HTMLElement>(`.react-flow__node[data-id="${id}"]`)
  // React Flow keeps a node hidden until it has been measured, so being in the page isn't enough
  // to act on it. The box is looked up afresh afterwards, as it may have been replaced meanwhile.
  await expect.poll(() => find()?.style.visibility).toBe('visible')
  return find() as HTMLElement
}

/** Where the box stands on the canvas. */
export const placeOf = (box: HTMLElement): string =>
  [...box.style.transform.matchAll(/-?[\d.]+/g)].map(([number]) => Math.round(Number(number))).join(' ')

/** Drags as a mouse does. */
export function drag(element: Element, dx: number, dy: number): void {
  // Read once before the first event, because the element moves along during the drag.
  const { x, y, width, height } = element.getBoundingClientRect()
  const [startX, startY] = [x + width / 2, y + height / 2]
  const send = (target: EventTarget, type: string, part: number) =>
    target.dispatchEvent(
      new MouseEvent(type, {
        bubbles: true,
        cancelable: true,
        view: window,
        clientX: startX + dx * part,
        clientY: startY + dy * part,
      }),
    )
  // The press goes to the element, the rest to the window, where the drag listens once it has
  // begun. A drag by 50 passes 10 and 30 on its way. All is sent at once, so callers must wait for
  // the new place.
  send(element, 'mousedown', 0)
  for (const part of [0.2, 0.6, 1]) send(window, 'mousemove', part)
  send(window, 'mouseup', 1)
}
