import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createTurnStore, type TurnEvent, type TurnState, turnVisibleText } from '.'

const read = vi.hoisted(() => ({ characters: 0 }))
vi.mock('@quendal/rich-content/code-ranges', async (original) => {
  const ranges = await original<typeof import('@quendal/rich-content/code-ranges')>()
  return {
    ...ranges,
    findCodeRanges(text: string) {
      read.characters += text.length
      return ranges.findCodeRanges(text)
    },
  }
})

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: 1000 }))
afterEach(() => void vi.useRealTimers())

function after(...events: readonly TurnEvent[]): TurnState {
  const store = createTurnStore()
  for (const event of events) store.apply(event)
  return store.getSnapshot()
}

const text = (delta: string): TurnEvent => ({ type: 'text', delta })
const reserved = (rowId: string): TurnEvent => ({ type: 'reserved', rowId })
const discard: TurnEvent = { type: 'discard' }
const complete: TurnEvent = { type: 'complete' }
const tool = (callId: string, event = 'tool_started', more = {}): TurnEvent =>
  ({ type: 'tool', event, callId, name: 'Task', ...more }) as TurnEvent
const child = (operationId: string): TurnEvent => {
  return { type: 'child_run', phase: 'open', operationId, label: null, childConversationId: null }
}
const at = { messageId: 'm', part: 0, index: 0 }
const open: TurnEvent = { type: 'block_open', ...at, blockType: 'table', start: 3 }
const close = (block: object): TurnEvent => ({
  type: 'block_close',
  ...at,
  end: 9,
  complete: true,
  block: { ...block },
})
const grow = (part: number, grown: string): TurnEvent => ({ type: 'block_grow', ...at, part, end: 9, text: grown })
const ack: TurnEvent = { type: 'blocks_ack', messageId: 'm' }

test.each<[string, readonly TurnEvent[], object]>([
  [
    'a second message begins behind a blank line',
    [reserved('a'), text('Hello'), reserved('b'), text('World')],
    { text: 'Hello\n\nWorld', rows: [{ textStart: 0 }, { textStart: 7 }] },
  ],
  [
    'unless it brings its own',
    [reserved('a'), text('Hello'), reserved('b'), text('\nWorld')],
    { text: 'Hello\nWorld' },
  ],
  [
    'a failed attempt is dropped, up to its message',
    [reserved('a'), text('Hello'), reserved('b'), text('Wor'), tool('t'), discard, text('Again')],
    { text: 'Hello\n\nAgain', tools: [], reservedId: 'b' },
  ],
  [
    'what is saved is not dropped',
    [reserved('a'), text('Hello'), { type: 'saved', rowId: 'a' }, discard],
    { text: 'Hello' },
  ],
  [
    'a tool call with its steps',
    [
      text('ab'),
      tool('t', 'tool_started', { timestamp: 1, data: { a: 1 } }),
      tool('t', 'tool_step', { message: ' Looking ', data: { b: 2 } }),
      tool('t', 'tool_completed', { timestamp: 3 }),
    ],
    {
      tools: [
        {
          status: 'done',
          message: 'Looking',
          steps: ['Looking'],
          textOffset: 2,
          startedAt: 1,
          endedAt: 3,
          data: { a: 1, b: 2 },
          events: [{ event: 'tool_started', message: null }, { timestamp: null }, { event: 'tool_completed' }],
        },
      ],
    },
  ],
  [
    'a run of another agent takes what comes, while it is alone',
    [tool('t'), child('one'), text('a'), tool('u'), text('b'), tool('t', 'tool_completed')],
    { text: '', childRuns: [{ ownerCallId: 't', status: 'done', text: 'ab', tools: [{ callId: 'u' }] }] },
  ],
  [
    'with two of them, it belongs to the answer',
    [tool('t'), tool('u'), child('one'), child('two'), text('b'), complete],
    { text: 'b', childRuns: [{ ownerCallId: 't', status: 'done' }, { ownerCallId: 'u' }] },
  ],
  [
    'the block keeps the type it was opened with',
    [open, close({})],
    { rows: [{ parts: [{ blocks: [{ type: 'table', start: 3 }] }] }] },
  ],
  [
    'without any type it is markdown',
    [close({ start: 1 })],
    { rows: [{ parts: [{ blocks: [{ type: 'markdown', start: 1 }] }] }] },
  ],
  [
    'a saved row stays as it is',
    [{ type: 'message_blocks', messageId: 'm', parts: [{ text: 'a' }] }, open],
    { rows: [{ parts: [], saved: [{ text: 'a' }] }] },
  ],
  ['rows without blocks say why', [{ type: 'blocks_degraded', messageId: 'm' }], { rows: [{ degraded: 'degraded' }] }],
  [
    'a message that was sent in begins a new stretch',
    [text('a'), { type: 'delivered', text: 'And?', messageId: 'q' }, text('b')],
    {
      text: 'b',
      segments: [
        { kind: 'answer', text: 'a' },
        { kind: 'delivered', text: 'And?' },
      ],
    },
  ],
])('%s', (_, events, expected) => expect(after(...events)).toMatchObject(expected))

test('a call that waits for a person is let go when the run fails, and never held once it has ended', () => {
  const held: TurnEvent = { type: 'tool_held', callId: 't', name: 'Task', actionRequestId: 'a', holdUntil: 'later' }
  expect(after(held).tools).toMatchObject([{ status: 'running', parkedOn: { actionRequestId: 'a' } }])
  expect(after(held, { type: 'failed', error: 'No' }).tools).toMatchObject([{ parkedOn: null }])
  expect(after(tool('t', 'tool_error'), held).tools[0]?.parkedOn).toBeUndefined()
})

test('nothing is told of an event that changes nothing, and a broken listener harms nobody', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const store = createTurnStore()
  const told = vi.fn()
  store.subscribe(() => {
    throw new Error('broken')
  })
  store.subscribe(told)
  const unknown = { ...at, messageId: 'constructor' }
  for (const event of [
    text(''),
    discard,
    { type: 'tool_receipt', callId: null, receipt: {} },
    { type: 'block_partial', ...unknown, value: 1 },
    { type: 'region_close', ...unknown, region: 1, end: 1, complete: true, language: null },
    { type: 'reasoning_close', messageId: '__proto__', reasoning: 1, complete: true },
  ] satisfies TurnEvent[]) {
    store.apply(event)
  }
  expect(told).not.toHaveBeenCalled()
  store.apply(text('a'))
  expect([told.mock.calls.length, logged.mock.calls[0]?.[0]]).toEqual([
    1,
    'intelligence: a message store listener threw; the others were still told',
  ])
  logged.mockRestore()
})

test('thinking is timed until words of the answer come, in the text or beside it', () => {
  const store = createTurnStore()
  const steps: [number, TurnEvent][] = [
    [1000, { type: 'reasoning_text', delta: 'Hm' }],
    [3000, text('<thi')],
    [4000, text('nk>still')],
    [5000, text('</think> ')],
    [6000, text('Yes')],
    [7000, { type: 'reasoning', state: 'stopped' }],
    [8000, { type: 'reasoning', state: 'started' }],
    [8500, grow(0, 'More')],
  ]
  for (const [now, event] of steps) {
    vi.setSystemTime(now)
    store.apply(event)
  }
  expect(store.getSnapshot().reasoning).toMatchObject({
    startedAt: 1000,
    endedAt: 8500,
    openSince: null,
    spentMs: 5500,
  })
})

test('a receipt is put on its tool call, also when that comes later', async () => {
  const store = createTurnStore()
  const receipt = { write_id: 'w', record_type: 'task', record_id: '1' }
  store.apply({ type: 'tool_receipt', callId: 't', receipt })
  store.apply({ type: 'tool_receipt', callId: 'u', receipt })
  store.apply(tool('t'))
  await expect.poll(() => store.getSnapshot().tools[0]?.events).toHaveLength(2)
  store.apply(tool('u'))
  expect(store.getSnapshot().tools[1]?.events).toMatchObject([{}, { data: { metadata: receipt } }])
})

const delivered: TurnEvent = { type: 'delivered', text: 'q', messageId: null }

test.each<[readonly TurnEvent[], string]>([
  [[text('One <think>two')], 'One '],
  [[text('One <think>two'), complete], 'One'],
  [[text('One'), delivered, text('<think>a</think>two')], 'One\n\ntwo'],
  [[text('Old '), ack, text('as text'), grow(1, 'new'), grow(0, 'All ')], 'Old All new'],
  [
    [ack, { type: 'message_blocks', messageId: 'm', parts: [{ text: 'Saved' }] }, text('a'), reserved('n'), text('b')],
    'Saved\n\nb',
  ],
])('what a person reads %#', (events, visible) => expect(turnVisibleText(after(...events))).toBe(visible))

test('an answer of 60,000 characters in 600 lines is read a few times, not once for each line', () => {
  const chapter = 'Some words with `code`, and <b>more</b>:\n\n- one\n- two\n\n```js\nlet a = 1 < 2\n```\n\n'
  const answer = `<think>${'I wonder. '.repeat(500)}</think>\n\n${chapter.repeat(700)}`.slice(0, 60_000)
  const store = createTurnStore()
  read.characters = 0
  for (let from = 0; from < answer.length; from += 100) {
    store.apply(text(answer.slice(from, from + 100)))
    turnVisibleText(store.getSnapshot())
  }
  expect(read.characters).toBeLessThan(10 * answer.length)
  expect(turnVisibleText(store.getSnapshot())).toHaveLength(60_000 - 5000 - '<think></think>\n\n'.length)
})
