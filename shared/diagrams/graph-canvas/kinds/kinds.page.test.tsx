/*
 * Draws small canvases in a real browser and checks what a reader sees of edit marks, registered
 * kinds and self-links. `draw` mounts two boxes and a line by default, with the components that a
 * registry hands out, and returns `mark`, which changes edit marks after the mount. Marks reach
 * the drawn canvas only because the store is looked up by the same object that the context
 * provides. Since drawing follows a mark with a delay, expectations on the page wait or poll.
 */
import '@xyflow/react/dist/base.css'
import { BaseEdge, type Edge, getStraightPath, Handle, type Node, Position, ReactFlow } from '@xyflow/react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { SelfLinkedContext } from '../canvas/surroundings'
import { CanvasStoreContext, type EditMark, editMarksStore } from '../edit-marks/marks'
import type { EdgeFace } from '../edit-marks/with-edge-edit-mark'
import type { NodeFace } from '../edit-marks/with-edit-marks'
import { createKindRegistry, type KindRegistry } from './create-kind-registry'
import { SelfLinkChip } from './self-link-chip'

/**
 * Shared by all tests here, and filled by mounting as well as by drawing again. Who wants to count
 * redraws must clear it after the mount.
 */
const drawn = vi.fn()

const Card: NodeFace = ({ id }) => {
  drawn(id)
  return (
    <div style={{ width: 120, height: 40 }}>
      {`Card ${id}`}
      <Handle type="target" position={Position.Left} />
      <Handle type="source" position={Position.Right} />
    </div>
  )
}

/**
 * `style` is spread last, so what is passed in can add to the green stroke or replace it. The test
 * of a removed line depends on this, as it reads opacity and dashes from the path itself.
 */
const Line: EdgeFace = ({ id, sourceX, sourceY, targetX, targetY, style }) => {
  const [path] = getStraightPath({ sourceX, sourceY, targetX, targetY })
  return <BaseEdge id={id} path={path} style={{ stroke: 'green', ...style }} />
}

/**
 * The boxes start at x 0 and 300 and are 120 wide, which leaves a gap of 180 for the line between
 * them.
 */
const NODES: Node[] = ['a', 'b'].map((id, index) => ({
  id,
  type: 'box',
  position: { x: index * 300, y: 40 },
  data: {},
}))
const EDGES: Edge[] = [{ id: 'line', type: 'line', source: 'a', target: 'b' }]

/**
 * Made anew for each test, so a kind registered in one doesn't show up in another.
 */
function registry(): KindRegistry {
  const kinds = createKindRegistry()
  kinds.registerNodeKind({ type: 'box', Card })
  kinds.registerEdgeKind({ type: 'line', Edge: Line })
  return kinds
}

async function draw(kinds: KindRegistry, nodes = NODES, selfLinked: readonly string[] = []) {
  // The key of the marks store. A new object for each drawing keeps the marks of one test out of
  // the next.
  const canvas = {}
  const { container } = await render(
    <div style={{ width: 600, height: 300 }}>
      <CanvasStoreContext value={canvas}>
        <SelfLinkedContext value={new Set(selfLinked)}>
          <ReactFlow nodes={nodes} edges={EDGES} nodeTypes={kinds.nodeTypes()} edgeTypes={kinds.edgeTypes()} />
        </SelfLinkedContext>
      </CanvasStoreContext>
    </div>,
  )
  const marks = editMarksStore(canvas)
  // Replaces the marks of boxes and lines together: leaving out `edges` clears those of all lines,
  // and `mark({})` clears everything. The store's other fields are carried over.
  const mark = (nodes: Record<string, EditMark>, edges: Record<string, EditMark> = {}) =>
    marks.set({ ...marks.get(), nodes: new Map(Object.entries(nodes)), edges: new Map(Object.entries(edges)) })
  return { container, mark }
}

test('an edit mark shows on its own box, and draws no other again', async () => {
  const { container, mark } = await draw(registry())
  await expect.element(page.getByText('Card b')).toBeVisible()
  // The mount has drawn both cards by now. Without this, `a` would be among the calls whatever the
  // mark does.
  drawn.mockClear()
  mark({ b: { state: 'conflict', stopping: true, actor: { id: 'r', label: 'Reviewer' } } })
  await expect.element(page.getByText('Kept your edit')).toBeVisible()
  const ring = container.querySelector('[data-graph-op-mark="conflict"]')
  expect(ring?.getAttribute('title')).toBe('Reviewer changed this too · your version is kept')
  // Only `a` is ruled out; `b` may be drawn again, as the mark is its own.
  expect(drawn.mock.calls.flat()).not.toContain('a')

  mark({ b: { state: 'pending', label: 'Rename it' } })
  await expect.poll(() => container.querySelector('[title="Rename it"]')?.ariaHidden).toBe('true')
})

test('a line that is to be removed is dashed and pale until its mark is gone', async () => {
  const { container, mark } = await draw(registry())
  // Looks the path up at each call, so a poll sees the current element even if the line was
  // mounted again.
  const lineStyle = () => container.querySelector<SVGPathElement>('.react-flow__edge-path')?.style
  await expect.poll(() => lineStyle()?.stroke).toBe('green')
  mark({}, { line: { state: 'pending_remove' } })
  // These are the values as the browser gives them back: strings, with a comma in the dashes, and
  // an empty string for what isn't set.
  await expect.poll(() => lineStyle()).toMatchObject({ opacity: '0.5', strokeDasharray: '6, 4' })
  mark({})
  await expect.poll(() => lineStyle()).toMatchObject({ opacity: '', stroke: 'green' })
})

test('components stay the same until another kind is registered, and others stay then too', () => {
  const kinds = registry()
  const before = kinds.nodeTypes()
  // React Flow mounts its boxes again when it gets other component types, so asking twice must
  // give the very same object.
  expect(kinds.nodeTypes()).toBe(before)
  kinds.registerNodeKind({ type: 'info.note', Card })
  // `box` is registered a second time with the same card, which must not give it a new component.
  kinds.registerNodeKind({ type: 'box', Card })
  const after = kinds.nodeTypes()
  expect(after).not.toBe(before)
  // Functions are equal only if they are the same one, so this shows that `box` kept its component
  // and that `info.note` added no type of its own.
  expect(after).toEqual(before)
  expect(kinds.nodeKind('info.note')).toBeUndefined()
})

test('information boxes find their faces, and what has none says so', async () => {
  const kinds = registry()
  kinds.registerNodeKind({ type: 'info.note', Card: () => <p>{'A note of its own'}</p> })
  // The canvas type is `info` for all of these; `spec_type` in the data chooses the face.
  const info = (spec_type: string, y: number): Node => ({
    id: spec_type,
    type: 'info',
    position: { x: 0, y },
    data: { spec_type },
  })
  // One has a registered face, one has none but is still called by its name, and `constructor` is
  // a name that every plain object inherits, which must not pass for a registered face.
  await draw(kinds, [info('info.note', 0), info('info.media', 80), info('constructor', 160)])
  await expect.element(page.getByText('A note of its own')).toBeVisible()
  await expect.element(page.getByText('Media · not shown here')).toBeVisible()
  await expect.element(page.getByText('Information · not shown here')).toBeVisible()
})

test('a box that leads back to itself says so', async () => {
  await draw(registry(), NODES, ['b'])
  await expect.element(page.getByText('Itself')).toBeVisible()
  // Box `a` isn't in the set, so a second chip would mean that the set is ignored.
  expect(page.getByText('Itself').elements()).toHaveLength(1)
})

// With `onPress` the chip is a button that stops the click, so the handler around it stays silent.
test('a press on the chip goes no further', async () => {
  const onPress = vi.fn()
  const onBox = vi.fn()
  await render(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: It stands for the box.
    <div onClick={onBox}>
      <SelfLinkChip onPress={onPress} />
    </div>,
  )
  await page.getByRole('button', { name: 'This table' }).click()
  expect(onPress).toHaveBeenCalledOnce()
  expect(onBox).not.toHaveBeenCalled()
})
