/*
 * Runs the diagram block in a browser and checks what a person meets there: where boxes land, how
 * moves and edits are saved, what wheel, finger and Tab do. A test builds a spec with `diagramOf`,
 * renders it and reads places from the page. Boxes and layout come later than the render, so such
 * values are polled instead of read once. The tests share the host, which is made new before each
 * of them, and the slot for stored state, which a test that fills it empties again.
 */
import { sendFingerPointers } from '@quendal/design-system/finger-pointers'
import { touchDown } from '@quendal/design-system/finger-pointers/testing/finger'
import { createStore } from '@quendal/kit/listeners'
import { artifactBlockStateSlot } from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { type DiagramSource, type DiagramSpec, normalizeDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { useState, useSyncExternalStore } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { boxOf, drag, placeOf } from '../graph-canvas/testing/canvas'
import { loadLayoutEngine } from '../layouts/engine/load'
import InteractiveDiagramBlock, { type InteractiveDiagramBlockProps } from '.'

sendFingerPointers()

beforeEach(() => {
  freshHost()
  // Follows `freshHost`, so that each test starts with unified blocks switched on, whatever the
  // test before it registered.
  registerKindHost({ unifiedBlocks: true })
})

const diagramOf = (source: DiagramSource & { readonly title?: string }) => normalizeDiagramSpec(source)

/**
 * Both boxes have places, so tests can expect exact ones such as '400 0'. The `relationship` is
 * there for the test that looks for it after an edit.
 */
const RIVERS = diagramOf({
  title: 'Rivers',
  nodes: [
    { id: 'spring', label: 'Spring', position: { x: 0, y: 0 } },
    { id: 'sea', label: 'Sea', position: { x: 400, y: 0 } },
  ],
  edges: [{ id: 'way', source: 'spring', target: 'sea', relationship: 'feeds' }],
})

/**
 * No box has a place here, so the block has to arrange them, from left to right.
 */
const LAKES = diagramOf({
  nodes: [{ id: 'lake' }, { id: 'pond' }],
  edges: [{ source: 'lake', target: 'pond' }],
  layout: { direction: 'LR' },
})

/** Keeps each edit, as an owner would. */
function Edited({ onDiagramChange, ...props }: InteractiveDiagramBlockProps) {
  // The prop gives the first value only. From then on the edits kept here count, and a later
  // `diagram` prop is ignored.
  const [diagram, setDiagram] = useState(props.diagram)
  const take = (changed: DiagramSpec) => {
    // Hands the edit back to the block as its new `diagram`. Without this the block would go on
    // getting the diagram from before the edit.
    setDiagram(changed)
    onDiagramChange?.(changed)
  }
  return <InteractiveDiagramBlock {...props} diagram={diagram} onDiagramChange={take} />
}

test('a diagram without places of its own is arranged, and one with places stands as drawn', async () => {
  await render(
    <>
      <InteractiveDiagramBlock diagram={LAKES} />
      <InteractiveDiagramBlock diagram={RIVERS} />
    </>,
  )
  // `placeOf` gives a text such as '400 0', and the part before the space is x.
  const xOf = async (id: string) => Number(placeOf(await boxOf(id)).split(' ')[0])
  await expect.poll(async () => (await xOf('pond')) - (await xOf('lake'))).toBeGreaterThan(200)
  expect(placeOf(await boxOf('sea'))).toBe('400 0')
  // Ids of markers hold for the whole page, and lines refer to them by id. If two diagrams shared
  // one, a line could take the arrow head of the other diagram.
  const heads = [...document.querySelectorAll('marker')].map(({ id }) => id)
  expect(new Set(heads).size).toBe(heads.length)
})

test('a box that a text puts further away than any canvas reaches stands among the others', async () => {
  // 1e300 is a finite number, so a check for finite numbers alone would let it pass.
  const far = { id: 'moon', label: 'Moon', position: { x: 1e300, y: -1e300 } }
  await render(<InteractiveDiagramBlock diagram={diagramOf({ nodes: [...RIVERS.nodes, far], edges: RIVERS.edges })} />)
  const places = async (...ids: string[]) => Promise.all(ids.map(async (id) => placeOf(await boxOf(id))))
  await expect.poll(async () => new Set(await places('spring', 'sea', 'moon')).size).toBe(3)
})

test('a box that a text makes higher than any canvas is as high as its words', async () => {
  const tower = { id: 'tower', label: 'A tower without end', width: 300, height: 1e300 }
  await render(<InteractiveDiagramBlock diagram={diagramOf({ nodes: [tower, { id: 'moat' }], edges: [] })} />)
  await expect.poll(async () => (await boxOf('tower')).getBoundingClientRect().height).toBeLessThan(500)
  // Neither box has a place of its own, so they must be given different ones in spite of that
  // height.
  await expect.poll(async () => placeOf(await boxOf('tower')) === placeOf(await boxOf('moat'))).toBe(false)
})

test('Tab leads to boxes and tools, and not to lines that nobody can change', async () => {
  await render(<InteractiveDiagramBlock diagram={RIVERS} />)
  await boxOf('sea')
  // Waits for the line to be there. Before that, the check that no line is a stop for Tab would
  // pass for want of lines.
  await expect.poll(() => document.querySelectorAll('.react-flow__edge').length).toBe(1)
  const stops = [...document.querySelectorAll<HTMLElement>('.react-flow__edge, .react-flow__node')]
  expect(stops.filter(({ tabIndex }) => tabIndex === 0).map(({ dataset }) => dataset.id)).toEqual(['spring', 'sea'])
})

test('the lines of a selected box don’t run through their own labels', async () => {
  const edges = [{ source: 'spring', target: 'sea', label: 'feeds' }]
  await render(<InteractiveDiagramBlock diagram={diagramOf({ nodes: RIVERS.nodes, edges })} />)
  await boxOf('sea')
  await page.getByTitle('Sea').click()
  // The layer of lines can hold other drawings too, so `:has` picks the one with a line in it.
  const line = () => document.querySelector<HTMLElement>('.react-flow__edges > svg:has(.react-flow__edge)')
  // The line of a selected box is raised. Only once that has happened does it mean anything that
  // the label lies on top.
  await expect.poll(() => Number(line()?.style.zIndex)).toBeGreaterThan(0)
  const { x, y, width, height } = page.getByText('feeds').element().getBoundingClientRect()
  // The topmost element in the middle of the label has to be the label. A line running over it
  // would be found instead, and has no such text.
  expect(document.elementFromPoint(x + width / 2, y + height / 2)?.textContent).toBe('feeds')
})

test('the boxes of a large diagram come in steps, and are arranged once all are measured', async () => {
  const nodes = Array.from({ length: 130 }, (_, at) => ({ id: `${at}` }))
  const edges = nodes.slice(1).map(({ id }, at) => ({ source: `${Math.floor(at / 3)}`, target: id }))
  // Spies on the engine object itself, so this counts the block's calls only because the block
  // gets the same object from the loader.
  const layout = vi.spyOn(await loadLayoutEngine(), 'layout')
  const counts = new Set<number>()
  const watcher = new MutationObserver(() => counts.add(document.querySelectorAll('.react-flow__node').length))
  // Has to watch before the render, or the first steps would be missed.
  watcher.observe(document.body, { childList: true, subtree: true })
  await render(<InteractiveDiagramBlock diagram={diagramOf({ nodes, edges })} />)
  await expect.poll(() => document.querySelectorAll('.react-flow__edge').length).toBe(edges.length)
  watcher.disconnect()
  // With no groups, a layout of the whole diagram has 130 children at the top. Calls with fewer
  // are left out of the count.
  const whole = layout.mock.calls.filter(([{ children = [] }]) => children.length === nodes.length)
  layout.mockRestore()
  // Asks for at least two different counts between 0 and 130, which boxes that came all at once
  // would not give.
  expect([...counts].filter((count) => count > 0 && count < nodes.length).length).toBeGreaterThan(1)
  expect(whole).toHaveLength(1)
})

test('the boxes of a large diagram are drawn once, with their icons', async () => {
  let hadFallback = false
  const watcher = new MutationObserver(() => {
    // Once true, this stays true, so an icon that stood there for a moment only is still noticed.
    hadFallback ||= document.querySelector('.react-flow .glyph-zap') !== null
  })
  watcher.observe(document.body, { childList: true, subtree: true })
  const nodes = Array.from({ length: 100 }, (_, at) => {
    return { id: `${at}`, icon: 'microscope', position: { x: 0, y: at * 100 } }
  })
  await render(<InteractiveDiagramBlock diagram={diagramOf({ nodes, edges: [] })} />)
  await expect.poll(() => document.querySelectorAll('.react-flow .glyph-microscope').length).toBe(nodes.length)
  watcher.disconnect()
  expect(hadFallback).toBe(false)
})

// In the first run the stored places are known at the first render. In the second the state is
// undefined until the test sets it.
test.for([false, true])(
  'the boxes stand where the person has left them, also when that is known late: %s',
  async (isLate) => {
    const arrangement = { arrangement: 'own', places: { own: { sea: { x: 40, y: 300 } } } }
    const view = { loaded: true, saveError: null, hosted: true, patch: vi.fn() }
    const state = createStore<{ arrangement?: unknown } | undefined>(isLate ? undefined : { arrangement }, 'state')
    // The hook has to be in the slot before the render. It subscribes to the store, so a later
    // `state.set` renders the block again.
    artifactBlockStateSlot().hook = () => ({ ...view, state: useSyncExternalStore(state.subscribe, state.get) })
    // Runs after a failure too, so the next test does not get the state of this one.
    onTestFinished(() => {
      artifactBlockStateSlot().hook = null
    })
    await render(<InteractiveDiagramBlock diagram={RIVERS} />)
    if (isLate) {
      // The place from the diagram holds until the stored one is known, which shows that the box
      // really moves afterwards.
      expect(placeOf(await boxOf('sea'))).toBe('400 0')
      state.set({ arrangement })
    }
    await expect.poll(async () => placeOf(await boxOf('sea'))).toBe('40 300')
    // Taking over stored places is no move by the person, so nothing may be written back.
    expect(view.patch).not.toHaveBeenCalled()
  },
)

test('a box that is moved leaves alone what another window has moved since this one was opened', async () => {
  type Entries = Readonly<Record<string, unknown>>
  const theirs = { arrangement: 'own', places: { own: { sea: { x: 40, y: 300 } } } }
  let stored: Entries = { arrangement: theirs }
  // This window knows of no stored arrangement, while `stored` already holds the move made in the
  // other one.
  const view = { loaded: true, saveError: null, hosted: true, state: undefined }
  artifactBlockStateSlot().hook = () => ({
    ...view,
    // Merges the top entries only: an `arrangement` given this way replaces the stored one as a
    // whole, and the place of 'sea' with it.
    patch: (changes) => {
      stored = { ...stored, ...changes }
    },
    // Gives the change what is stored now, so that it can add the place of 'spring' to that of
    // 'sea'.
    update: (change) => {
      stored = { ...stored, ...change(stored) }
    },
  })
  onTestFinished(() => {
    artifactBlockStateSlot().hook = null
  })
  await render(<InteractiveDiagramBlock diagram={RIVERS} />)
  drag(await boxOf('spring'), 0, 60)
  // Read anew at each call, because each save puts another object into `stored`.
  const places = () => (stored.arrangement as typeof theirs).places.own
  await expect.poll(() => Object.keys(places()).toSorted()).toEqual(['sea', 'spring'])
  expect(places().sea).toEqual({ x: 40, y: 300 })
})

test('an edit keeps all that the canvas does not show, and ends with nothing selected', async () => {
  const onDiagramChange = vi.fn<(diagram: DiagramSpec) => void>()
  const onSelectionChange = vi.fn()
  await render(<Edited diagram={RIVERS} {...{ onDiagramChange, onSelectionChange }} />)
  await page.getByRole('button', { name: 'Edit this map' }).click()
  const sea = await boxOf('sea')
  drag(sea, 0, 60)
  // The drag is 60 pixels on the screen, and the zoom decides how far that is in the diagram.
  // Hence a lower bound and no exact number.
  await expect.poll(() => onDiagramChange.mock.lastCall?.[0].nodes[1]?.position.y).toBeGreaterThan(20)
  expect(onDiagramChange.mock.lastCall?.[0].edges[0]?.relationship).toBe('feeds')
  expect(onDiagramChange.mock.lastCall?.[0].nodes[0]?.position).toEqual({ x: 0, y: 0 })
  await page.getByRole('button', { name: 'Done editing' }).click()
  // The drag has selected the box. When editing ends, the owner has to hear that nothing is
  // selected any more.
  expect(onSelectionChange).toHaveBeenLastCalledWith({ kind: null, id: null })
})

test('an edit of an arranged diagram leaves all other boxes, and the size of groups, as they are shown', async () => {
  const diagram = diagramOf({
    nodes: [
      { id: 'land', isGroup: true },
      { id: 'lake', parentId: 'land' },
      { id: 'pond', parentId: 'land' },
      { id: 'sea' },
    ],
    edges: [
      { source: 'pond', target: 'lake' },
      { source: 'lake', target: 'sea' },
    ],
  })
  const onDiagramChange = vi.fn<(diagram: DiagramSpec) => void>()
  await render(<Edited diagram={diagram} defaultEditing onDiagramChange={onDiagramChange} />)
  const land = await boxOf('land')
  // Arranged, a group is as large as what it holds.
  await expect.poll(() => land.offsetWidth).toBeLessThan(250)
  // `offsetWidth` leaves out the zoom of the canvas, so it can be compared with the width that is
  // saved.
  const shown = [placeOf(land), land.offsetWidth]
  drag(await boxOf('sea'), 60, 20)
  await expect.poll(() => onDiagramChange.mock.calls.length).toBeGreaterThan(0)
  // The diagram gave the group no width. The edit has to save the one that the layout found, or
  // the group could change its size afterwards.
  await expect.poll(() => onDiagramChange.mock.lastCall?.[0].nodes[0]?.width).toBe(shown[1])
  expect([placeOf(await boxOf('land')), (await boxOf('land')).offsetWidth]).toEqual(shown)
})

test('a box dropped on a group belongs to it, and one dragged out of it to none', async () => {
  const diagram = diagramOf({
    nodes: [
      { id: 'land', isGroup: true, position: { x: 0, y: 0 }, width: 260, height: 200 },
      { id: 'lake', parentId: 'land', position: { x: 40, y: 60 } },
      { id: 'sea', position: { x: 400, y: 60 } },
    ],
  })
  const onDiagramChange = vi.fn<(diagram: DiagramSpec) => void>()
  await render(<Edited diagram={diagram} defaultEditing onDiagramChange={onDiagramChange} />)
  // A box without a parent reads as 'lake undefined', so one text shows both the box and its
  // group.
  const parents = () => onDiagramChange.mock.lastCall?.[0].nodes.map(({ id, parentId }) => `${id} ${parentId}`)
  const leftOf = async (id: string) => Math.round((await boxOf(id)).getBoundingClientRect().left)
  const [lake, sea] = [await boxOf('lake'), await boxOf('sea')]
  const before = await leftOf('lake')
  // The group is 200 high and the box starts at 60 in it, so 300 down leads out of it.
  drag(lake, 0, 300)
  await expect.poll(parents).toEqual(['land undefined', 'lake undefined', 'sea undefined'])
  // It stays where it was put down.
  await expect.poll(() => leftOf('lake')).toBe(before)
  // The difference brings the left edges together, and 20 more puts the box inside the group. It
  // needs no move down: at 60 it is already level with the group, which reaches from 0 to 200.
  drag(sea, (await leftOf('land')) - (await leftOf('sea')) + 20, 0)
  await expect.poll(parents).toEqual(['land undefined', 'lake undefined', 'sea land'])
  const place = () => onDiagramChange.mock.lastCall?.[0].nodes.find(({ id }) => id === 'sea')?.position.x ?? 0
  // The group is 260 wide in the diagram, so its width on the screen gives the zoom. At a zoom of
  // 0.5, a box saved at x 40 in the group has to stand 20 pixels from the group's left edge.
  const zoom = (await boxOf('land')).getBoundingClientRect().width / 260
  const isWhereSaved = async () =>
    Math.abs((await leftOf('sea')) - (await leftOf('land')) - place() * zoom) < 2 && place() < 260
  await expect.poll(isWhereSaved).toBe(true)
})

test('a new box stands in view beside the others, and the view keeps still', async () => {
  const onDiagramChange = vi.fn<(diagram: DiagramSpec) => void>()
  const { container } = await render(<Edited diagram={RIVERS} defaultEditing onDiagramChange={onDiagramChange} />)
  await boxOf('sea')
  // The transform holds both the shift and the zoom, so an equal text means that the view has not
  // moved at all.
  const view = () => container.querySelector<HTMLElement>('.react-flow__viewport')?.style.transform
  const before = view()
  // Two boxes are added to the first two, because the second one must also keep clear of the one
  // just added.
  for (const count of [3, 4]) {
    await page.getByRole('button', { name: 'Add a box' }).click()
    await expect.poll(() => onDiagramChange.mock.lastCall?.[0].nodes.length).toBe(count)
    // Cancel closes the dialog and leaves the new box in place: the next round counts on it when
    // it expects four.
    await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
    await expect.poll(() => page.getByRole('dialog').elements()).toEqual([])
  }
  const ids = onDiagramChange.mock.lastCall?.[0].nodes.map(({ id }) => id) ?? []
  const boxes = await Promise.all(ids.map(async (id) => (await boxOf(id)).getBoundingClientRect()))
  // Two boxes are apart when one ends before the other begins, sideways or downwards. Touching
  // edges count as apart.
  const isApart = (one: DOMRect, other: DOMRect) =>
    one.right <= other.left || other.right <= one.left || one.bottom <= other.top || other.bottom <= one.top
  // Compares each box with those after it, so four boxes make six pairs and none is compared with
  // itself.
  expect(boxes.every((box, at) => boxes.slice(at + 1).every((other) => isApart(box, other)))).toBe(true)
  expect(view()).toBe(before)
})

test('a diagram that almost fits opens whole', async () => {
  const ids = ['placed', 'stock', 'supplier', 'pack', 'send']
  const diagram = diagramOf({
    type: 'flowchart',
    nodes: ids.map((id) => ({
      id,
      ...(id === 'stock' && { description: 'The storeroom is asked, and then the suppliers.' }),
    })),
    edges: ids.slice(1).map((target, at) => ({ source: ids[at], target })),
  })
  const { container } = await render(<InteractiveDiagramBlock diagram={diagram} />)
  const frame = container.querySelector('.react-flow')
  const isWhole = async () => {
    const last = (await boxOf('send')).getBoundingClientRect()
    const first = (await boxOf('placed')).getBoundingClientRect()
    const { top = 0, bottom = 0 } = frame?.getBoundingClientRect() ?? {}
    // The last box must also stand below the first. Otherwise boxes that still lie on one spot,
    // before they are arranged, would count as a whole diagram.
    return first.top > top && last.top > first.bottom && last.bottom < bottom
  }
  await expect.poll(isWhole).toBe(true)
})

test('nobody edits a diagram whose owner takes no changes', async () => {
  // `defaultEditing` alone is not enough: without `onDiagramChange` an edit would have nowhere to
  // go.
  await render(<InteractiveDiagramBlock diagram={RIVERS} defaultEditing />)
  // Waits for the drawing, since before it the buttons could be missing for another reason.
  await boxOf('sea')
  expect(page.getByRole('button', { name: /Edit this map|Done editing|Add a box/ }).elements()).toEqual([])
})

test('a finger on a diagram scrolls the page, and is no long press', async () => {
  await render(<InteractiveDiagramBlock diagram={RIVERS} />)
  const box = await boxOf('sea')
  const heard: string[] = []
  for (const type of ['pointerdown', 'pointercancel']) box.addEventListener(type, () => heard.push(type))
  const finger = touchDown(box)
  // The finger goes up in three steps of 20 pixels, and each step has to be left to the browser,
  // which then scrolls. It ends the press with `pointercancel`, so no long press comes of it.
  const isLeftToEngine = [finger.moveBy(0, -20), finger.moveBy(0, -20), finger.moveBy(0, -20)]
  expect([isLeftToEngine, heard]).toEqual([
    [true, true, true],
    ['pointerdown', 'pointercancel'],
  ])
})

test('over a card the wheel scrolls the page, and with Ctrl it zooms', async () => {
  const { container } = await render(<InteractiveDiagramBlock diagram={RIVERS} />)
  const sea = await boxOf('sea')
  const zoom = () => container.querySelector<HTMLElement>('.react-flow__viewport')?.style.transform
  const wheel = (ctrlKey: boolean) => {
    const { x, y } = sea.getBoundingClientRect()
    const turn = { bubbles: true, cancelable: true, deltaY: -100, clientX: x, clientY: y, ctrlKey }
    // `dispatchEvent` returns false when a listener has prevented the default. Turned round, true
    // means that the canvas took the wheel and the page does not scroll.
    return !sea.dispatchEvent(new WheelEvent('wheel', turn))
  }
  const before = zoom()
  // The entries are worked out from left to right, so the zoom is read after the wheel has turned.
  expect([wheel(false), zoom()]).toEqual([false, before])
  expect(wheel(true)).toBe(true)
  await expect.poll(zoom).not.toBe(before)
})

test.for([
  ['orgchart', false],
  ['pedigree', true],
  ['flowchart', true],
  ['network', false],
] as const)('whether a diagram of the type %s has a legend: %s', async ([type, hasLegend]) => {
  const nodes = [{ id: 'a', nodeType: type === 'flowchart' ? 'start' : 'default' }]
  // The pedigree row asks for no legend and still expects one, so for this type the hint does not
  // decide.
  const renderHints = type === 'pedigree' ? { showLegend: false } : {}
  await render(<InteractiveDiagramBlock diagram={diagramOf({ type, nodes, renderHints })} />)
  await boxOf('a')
  expect(page.getByRole('list', { name: 'Legend' }).elements()).toHaveLength(hasLegend ? 1 : 0)
})
