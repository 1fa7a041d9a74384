/*
 * Checks which entries a menu offers for each kind of target, and what its heading says. The
 * canvas is a plain object from `liveWith` with just the parts of the flow that the menus read, so
 * nothing is rendered. Sections are flattened by `idsOf` into one string, which makes a missing,
 * extra or misplaced entry show up in a single comparison. `entry` and `choose` pick one entry out
 * and run it.
 */
import type { Edge, Node, ReactFlowInstance } from '@xyflow/react'
import { expect, test, vi } from 'vitest'
import type { CanvasLive } from '../canvas/live'
import { graphMenuSections } from './graph-menu-sections'
import type { GraphDetails, GraphVerbs, MenuEntry, MenuSection, MenuTarget } from './menu'
import { menuHeading } from './names'

const box = (id: string, more: Partial<Node> = {}): Node => ({
  id,
  position: { x: 0, y: 0 },
  data: { label: `Box ${id}` },
  ...more,
})
/**
 * `data` replaces that of `box` as a whole, so an info node has no label unless one is passed.
 */
const info = (spec_type: string, data = {}): Node => box('i', { type: 'info', data: { spec_type, ...data } })
/**
 * The letters of the id are the two ends: `ab` runs from a to b, and `aa` from a back to itself.
 */
const line = (id: string): Edge => ({ id, source: id[0] ?? '', target: id[1] ?? '' })

function liveWith(nodes: readonly Node[], edges: readonly Edge[] = [], more: Partial<CanvasLive> = {}): CanvasLive {
  const flow = {
    getNodes: () => [...nodes],
    getEdges: () => [...edges],
    getNode: (id: string) => nodes.find((node) => node.id === id),
  }
  // The cast is needed as the stub has three methods of the instance. `more` comes last, so a test
  // can override any of the defaults.
  return { groups: [], select: vi.fn(), flow: flow as unknown as ReactFlowInstance, ...more }
}

/**
 * A section `s` with entries x and y reads `s: x y`, and sections are joined by a bar.
 */
const idsOf = (sections: readonly MenuSection[]) =>
  sections.map(({ id, items }) => `${id}: ${items.map((item) => item.id).join(' ')}`).join(' | ')

/**
 * Looks at the top level alone; entries of a submenu have to be searched for in its `items`.
 */
const entry = (sections: readonly MenuSection[], id: string) =>
  sections.flatMap(({ items }) => items).find((item) => item.id === id)

const choose = (found: MenuEntry | undefined) => found?.kind === 'item' && found.onSelect()

const VERBS: GraphVerbs = {
  lineUp: vi.fn(),
  renameNode() {},
  duplicateNode() {},
  removeNode() {},
  removeEdge() {},
  addNote() {},
  addFrame() {},
}
const ALL: GraphDetails = { openDetails() {}, addressOf: () => '/tasks/1', verbs: VERBS }
const A = box('a')
const node: MenuTarget = { kind: 'node', node: A }

test.for([
  ['a box', node, {}, false, 'graph:node: copy-name focus select-connected'],
  [
    'a box with all that a host can do',
    node,
    ALL,
    false,
    'graph:node: open open-new-tab sep:open copy-name copy-link focus select-connected line-up sep:edit rename duplicate remove',
  ],
  [
    'a box that can only be read',
    node,
    ALL,
    true,
    'graph:node: open open-new-tab sep:open copy-name copy-link focus select-connected',
  ],
  [
    'a link that runs a script',
    node,
    { addressOf: () => 'javascript:alert(1)' },
    false,
    'graph:node: copy-name focus select-connected',
  ],
  ['a line', { kind: 'edge', edge: line('ab') }, ALL, false, 'graph:edge: go-source go-target remove'],
  ['a line back', { kind: 'edge', edge: line('aa') }, {}, false, 'graph:edge: go-source'],
  ['a note', { kind: 'frame', node: info('info.note') }, ALL, false, 'graph:frame: rename bring-into-view remove'],
  [
    'a note that nobody can change',
    { kind: 'frame', node: info('info.note') },
    {},
    false,
    'graph:frame: bring-into-view',
  ],
  ['the canvas', { kind: 'canvas' }, ALL, false, 'graph:canvas: add-note add-frame line-up select-all'],
] as const)('%s offers', ([, target, details, readOnly, ids]) => {
  // With b and c selected, a press on a gives three boxes to line up, and the canvas has the two
  // it needs. The read-only case shows no `line-up`, although the host has the verb.
  const live = liveWith([A, box('b', { selected: true }), box('c', { selected: true })])
  expect(idsOf(graphMenuSections(target, live, details, readOnly))).toBe(ids)
})

test('the canvas offers its tools, and none that is disabled or stands there already', () => {
  const press = vi.fn()
  const tool = (id: string, more = {}) => ({ id, label: id, onSelect: press, ...more })
  const live = liveWith([], [], {
    fit: press,
    groups: [
      {
        id: 'tools',
        label: 'Tools',
        items: [
          tool('Add note'),
          tool('off', { disabled: true }),
          tool('map', { pressed: true }),
          tool('fit', { label: 'Fit to screen' }),
        ],
      },
    ],
  })
  const sections = graphMenuSections({ kind: 'canvas' }, live, { verbs: VERBS })
  // The tools "Add note" and "Fit to screen" take the place of the built-in entries, the disabled
  // tool is gone, and `add-frame` stays since no tool has its label. There are no boxes, hence no
  // `line-up` despite the verb.
  expect(idsOf(sections)).toBe('graph:canvas: add-frame toolbar:Add note toolbar:map toolbar:fit select-all')
  // A tool with a `pressed` state becomes a checkbox rather than a plain item.
  expect(entry(sections, 'toolbar:map')).toMatchObject({ kind: 'checkbox', checked: true })
})

test('a graph that is fitted offers the way back, as its tools do', () => {
  const live = liveWith([], [], { fit() {}, fitLabel: 'Back to the view before' })
  // Builds the menu anew on each call, so the second look sees the groups set in between.
  const offered = () => entry(graphMenuSections({ kind: 'canvas' }, live), 'fit')
  expect(offered()).toMatchObject({ label: 'Back to the view before' })
  live.groups = [{ id: 'view', label: 'View', items: [{ id: 'fit', label: 'Back to the view before', onSelect() {} }] }]
  // The tool's own entry has the id `toolbar:fit`, so looking for `fit` finds just the built-in
  // one.
  expect(offered()).toBeUndefined()
})

test('the host’s own entries follow in the same section', () => {
  const own = { id: 'host', items: [{ kind: 'item', id: 'mine', label: 'Mine', onSelect() {} }] } as const
  const sections = graphMenuSections(node, liveWith([A]), { contextItems: () => [own, { id: 'more', items: [] }] })
  // The merged section keeps the host's id, with a separator before its entry. The second section
  // passes through as it is, even though it is empty.
  expect(idsOf(sections)).toBe('host: copy-name focus select-connected graph:own:sep mine | more: ')
})

test('two boxes line up, and three can be spaced', () => {
  // The pressed a and the selected b make two: enough for the submenu, too few for spacing.
  const live = liveWith([A, box('b', { selected: true })])
  const spacing = () => {
    const found = entry(graphMenuSections(node, live, ALL), 'line-up')
    return found?.kind === 'submenu' ? found.items.find(({ id }) => id === 'line-up:space-horizontal') : undefined
  }
  expect(spacing()).toMatchObject({ disabled: true, disabledReason: 'Select 3 or more' })
})

test('connected boxes are selected with their lines', () => {
  const live = liveWith([A, box('b'), box('c')], [line('ab'), line('bc'), line('ca')])
  choose(entry(graphMenuSections(node, live), 'select-connected'))
  // The line `ca` counts although a is its target, and `bc` doesn't touch a, so c is selected but
  // that line isn't.
  expect(live.select).toHaveBeenCalledWith(['a', 'b', 'c'], ['ab', 'ca'])
})

test.for([
  [node, 'Node: Box a'],
  [{ kind: 'edge', edge: { ...line('ab'), label: ' yes ' } }, 'Line: yes'],
  [{ kind: 'edge', edge: line('ab') }, 'Line: Connection'],
  [{ kind: 'frame', node: info('info.frame') }, 'Frame: Untitled'],
  [{ kind: 'frame', node: info('info.note', { text: '\n Ask Ada\nand Ben' }) }, 'Note: Ask Ada'],
  [{ kind: 'frame', node: info('info.note', { text: '🌊'.repeat(41) }) }, `Note: ${'🌊'.repeat(39)}…`],
  [{ kind: 'canvas' }, undefined],
] as const)('a menu says what it is about: %o', ([target, heading]) => {
  // The note of 41 waves is one over the limit of 40, so 39 and the ellipsis remain. Each wave
  // takes two units of a JavaScript string, so counting by `length` would cut elsewhere.
  const found = menuHeading(target)
  expect(found && `${found.label}: ${found.text}`).toBe(heading)
})
