import { expect, onTestFinished, test, vi } from 'vitest'
import { createRenderBlockHoles } from './holes'
import { renderBlockMaxPerFrame } from './limits'
import type { OutboundHoleMessage } from './messages'

const RECORD = '7c1d5a52-3f0e-4b8a-9d64-0a5e2b9c41f7'
const RECT = { x: 0, y: 0, width: 100, height: 50 }
const view = { rect: RECT }
const note = { type: 'kind', kind: 'note', value: 'Soup' }
const REQUEST_SENTENCE =
  'A Render Block is asked for as {type:"kind", kind, value}, {type:"kind", address}, or {type:"applet"|"data_page"|"space_page"|"run", id}, with nothing else.'

function startHoles() {
  const sent: OutboundHoleMessage[] = []
  const dropped: string[] = []
  const holes = createRenderBlockHoles({ send: (message) => sent.push(message), onDropped: (why) => dropped.push(why) })
  const open = (holeId: string, block: unknown = note) => holes.receive('render-block-open', { holeId, block, view })
  const ids = () => holes.snapshot().map(({ holeId }) => holeId)
  return { holes, sent, dropped, open, ids }
}

const itself: Record<string, unknown> = {}
itself.itself = itself
/** Small in a message, endless as a text. */
let doubled: unknown = 'a'
for (let count = 0; count < 60; count++) doubled = [doubled, doubled]
const nest = (depth: number): unknown => (depth === 0 ? 1 : [nest(depth - 1)])

const RECORD_REFUSED = "This record can't be shown here."
const BLOCK_REFUSED = "This block can't be shown here."
const BLANK = 'A __kind is named or absent, never blank (rule 31).'

test.for([
  [
    { type: 'kind', kind: `table:${RECORD}` },
    'A record is asked for by its address ({type:"kind", address}), never as an inline value.',
  ],
  [{ type: 'applet', id: 'a b' }, REQUEST_SENTENCE, BLOCK_REFUSED],
  [{ type: 'run', id: 'a', more: 1 }, REQUEST_SENTENCE, BLOCK_REFUSED],
  [null, REQUEST_SENTENCE],
  [{ type: 'kind', kind: 'note', value: { __kind: 'task' } }, 'The value names task, not note.'],
  [{ type: 'kind', kind: 'note', value: { __kind: { toString: 1 } } }, 'The value names {"toString":1}, not note.'],
  [{ type: 'kind', kind: 'note', value: { parts: [{ __kind: '' }] } }, BLANK],
  [{ type: 'kind', kind: ' ' }, BLANK],
  [{ type: 'kind', kind: 'No slug' }, 'No slug is not a kind slug.'],
  [
    { type: 'kind', address: { __kind: 'relation', token: 'run', _record_id: RECORD } },
    'A run is its own block: ask for {type:"run", id}.',
  ],
  [
    { type: 'kind', address: { __kind: 'note' } },
    `A shape is drawn from a record's address (a relation or a table record with its id); a value goes inline as {type:"kind", kind, value}.`,
  ],
  [{ type: 'kind', kind: 'note', value: itself }, REQUEST_SENTENCE],
  [{ type: 'kind', kind: 'note', value: [1n] }, REQUEST_SENTENCE],
  [{ type: 'kind', kind: 'note', value: nest(64) }, REQUEST_SENTENCE],
  [{ type: 'kind', kind: 'note', value: doubled }, REQUEST_SENTENCE],
  [{ type: 'kind', kind: 'note', value: new Array(4_000_000_000) }, REQUEST_SENTENCE],
] as const)(
  'a bad request closes its hole, and the page hears why (%#)',
  ([block, reason, sentence = RECORD_REFUSED]) => {
    const { open, ids, sent } = startHoles()
    open('one')
    open('one', block)
    expect(ids()).toEqual([])
    expect(sent).toEqual([{ type: 'render-block-state', holeId: 'one', state: 'refused', sentence, reason }])
  },
)

test.for([
  { type: 'kind', kind: 'note' },
  { type: 'kind', kind: 'note', value: nest(62) },
  { type: 'kind', address: { __kind: 'platform_record', record_id: RECORD } },
  { type: 'space_page', id: 'a.b:c-1' },
])('%j opens a hole', (block) => {
  const { holes, open, sent } = startHoles()
  open('one', block)
  expect([holes.snapshot(), sent]).toEqual([[{ holeId: 'one', request: block, view }], []])
})

test.for([
  ['render-block-open', { holeId: 'one', block: note, view, more: 1 }],
  ['render-block-open', { holeId: 'one', block: note }],
  ['render-block-view', { holeId: 'one', view: { rect: { ...RECT, z: 1 } } }],
  ['render-block-view', { holeId: 'one', view: { rect: { ...RECT, x: Number.NaN } } }],
  ['render-block-view', { holeId: 'one', view: { rect: RECT, occluders: Array(26).fill(RECT) } }],
  ['render-block-close', { holeId: 'a'.repeat(65) }],
  ['render-block-close', { holeId: 'a.b' }],
  ['render-block-focus', { holeId: 'one' }],
  ['render-block-focus', null],
] as const)('%s with %j is dropped without an answer', ([type, payload]) => {
  const { holes, sent, dropped } = startHoles()
  expect([holes.receive(type, payload), holes.dropped(), dropped.length, sent]).toEqual([true, 1, 1, []])
})

test('a frame shows so many blocks and no more; one that is open may change', () => {
  const { open, ids, sent } = startHoles()
  for (let count = 1; count <= 25; count++) open(`hole-${count}`)
  const sentence = 'A frame shows at most 24 blocks at once.'
  expect(sent).toEqual([{ type: 'render-block-state', holeId: 'hole-25', state: 'refused', sentence }])
  open('hole-1', { type: 'run', id: 'a' })
  expect([ids().length, ids().at(-1)]).toEqual([24, 'hole-1'])
})

test('the page hears of a state or a height once', () => {
  const { holes, open, sent } = startHoles()
  open('one')
  for (const height of [100, 100.6, 101]) holes.reportSize('one', height)
  holes.reportState('one', 'failed', 'No.')
  holes.reportState('one', 'failed', 'No.')
  holes.reportSize('one', 300)
  holes.reportState('gone', 'drawn')
  expect(sent.map((message) => ('height' in message ? message.height : message.type))).toEqual([
    100,
    101,
    'render-block-state',
  ])
  open('one')
  holes.reportState('one', 'failed', 'No.')
  expect(sent).toHaveLength(4)
})

test('the keyboard passes by a hole that is not open', () => {
  const { holes, open, sent } = startHoles()
  const enter = (holeId: string, edge: string) => holes.receive('render-block-focus', { holeId, edge })
  enter('gone', 'start')
  enter('gone', 'end')
  expect(sent.map((message) => 'edge' in message && message.edge)).toEqual(['after', 'before'])
  open('one')
  enter('one', 'start')
  enter('one', 'end')
  expect(holes.snapshot()[0]?.focus).toEqual({ edge: 'end', seq: 2 })
})

test('other messages are not for holes, and listeners hear every change', () => {
  const { holes, open } = startHoles()
  const heard = vi.fn()
  const stop = holes.subscribe(heard)
  expect(holes.receive('render-block-state', { holeId: 'one' })).toBe(false)
  open('one')
  holes.closeAll()
  holes.closeAll()
  stop()
  open('one')
  expect(heard).toHaveBeenCalledTimes(2)
})

test.for([0, -3, 2.5, '10', undefined, 7])('a limit of %s', (value) => {
  const slot = Symbol.for('quendal.rich-content.host')
  Reflect.set(globalThis, slot, { host: { readSessionKnob: () => value } })
  onTestFinished(() => void Reflect.deleteProperty(globalThis, slot))
  expect(renderBlockMaxPerFrame()).toBe(value === 7 ? 7 : 24)
})
