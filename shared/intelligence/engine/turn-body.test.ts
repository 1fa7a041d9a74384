import { expect, test } from 'vitest'
import { createRunStore } from '../run'
import { createTurnStore } from '../turn'
import type { SendRequest } from './send-request'
import { checkRouteOverride, parseRunTarget, type TurnPieces, turnDoorOf, withRequestOverrides } from './turn-body'

test.each([
  ['workflow:w', undefined, { kind: 'workflow', id: 'w' }],
  ['a', 'k', { kind: 'agent', id: 'a' }],
  ['mandate:m', 'k', { kind: 'mandate', id: 'm' }],
  ['mandate:', 'k', { kind: 'mandate', id: 'k' }],
  ['mandate:', undefined, null],
  [undefined, undefined, null],
])('%s with %s goes to %j', (agent, mandateKey, target) => expect(parseRunTarget(agent, mandateKey)).toEqual(target))

test.each([
  [undefined, false, { path: null }],
  ['  ', false, { path: null }],
  ['ai/other', false, { path: '/ai/other' }],
  ['/ai/../x', false, { refused: '"/ai/../x" is not a server path' }],
  ['/ai/a b', false, { refused: '"/ai/a b" is not a server path' }],
  ['//host/x', false, { refused: '"//host/x" is not a server path' }],
  ['/ai/agents/x', false, { path: '/ai/agents/x' }],
  [
    '/ai/agents/x',
    true,
    { refused: 'a manual run never goes to "/ai/agents/x" (it looks the definition up server-side)' },
  ],
])('the route %s of a manual run (%s)', (route, isManual, verdict) => {
  expect(checkRouteOverride(route, isManual)).toEqual(verdict)
})

test('a caller may send other fields than the engine', () => {
  const body = { a: 1, b: 2, route: '/x', request_overrides: { b: 3 } }
  expect(withRequestOverrides(body)).toEqual({ a: 1, b: 3 })
})

const [runStore, messageStore] = [createRunStore(), createTurnStore()]
const FILE = { type: 'file', id: 'f' }
const FILLED = {
  kind: 'filled',
  prior: [{ role: 'user', content: ['a'] }],
  firstTurn: { systemInstruction: 's' },
} as const
const SEALED = { conversationId: 'c', isNew: () => false, prior: () => [], record: () => {} }
const MANUAL = {
  modelId: 'm',
  messages: [{ role: 'system', content: 't' }],
  promptBlocks: ['p'],
  tools: [{ name: 'x', own: true }],
}

function doorOf(send: Partial<SendRequest>, pieces: Partial<TurnPieces> = {}) {
  return turnDoorOf({
    send: { conversationId: null, text: 'Hi', runStore, messageStore, ...send },
    conversationId: 'c',
    target: { kind: 'mandate', id: 'k' },
    turn: {},
    provenance: { source_app: 'app' },
    firstTurn: { variables: { v: 1 } },
    organizationId: 'o',
    wire: null,
    sealedPrior: [],
    mandateTurn: undefined,
    ...pieces,
  })
}

const COMMON = { source_app: 'app', organization_id: 'o', initiation: 'user' }
const NEW = { ...COMMON, variables: { v: 1 }, conversation_id: 'c' }

test.each<[string, ReturnType<typeof doorOf>, object]>([
  [
    'a new chat',
    doorOf({}),
    { kind: 'mandate', id: 'k', body: { ...NEW, is_new: true, store: true, user_input: 'Hi' } },
  ],
  [
    'a chat that is not kept',
    doorOf({ ephemeral: true }),
    { body: { ...NEW, is_new: true, store: false, user_input: 'Hi' } },
  ],
  ['a start without words', doorOf({ text: ' ', start: {} }), { body: { ...NEW, is_new: true, store: true } }],
  [
    'a file',
    doorOf({ text: '', conversationId: 'c', attachments: [FILE] }),
    { kind: 'conversation', id: 'c', body: { ...COMMON, user_input: [FILE] } },
  ],
  ['a retry', doorOf({ conversationId: 'c', retry: true }), { kind: 'conversation', body: { ...COMMON, retry: true } }],
  [
    'values of the screen',
    doorOf({ conversationId: 'c' }, { mandateTurn: { mandateKey: 'z', values: { v: 2 } } }),
    { kind: 'mandate', id: 'z', body: { ...NEW, variables: { v: 2 }, is_new: false, store: true, user_input: 'Hi' } },
  ],
  [
    'a sealed chat',
    doorOf({ sealed: SEALED }, { sealedPrior: [{ role: 'user' }] }),
    { body: { ...NEW, is_new: false, store: 'sealed', prior_messages: [{ role: 'user' }], user_input: 'Hi' } },
  ],
  [
    'an unsaved chat that the page holds',
    doorOf({ unsaved: { id: 'c' } }, { wire: FILLED }),
    {
      body: {
        ...COMMON,
        conversation_id: 'c',
        is_new: false,
        store: false,
        prior_messages: FILLED.prior,
        first_turn_filled: true,
        system_instruction: 's',
        user_input: 'Hi',
      },
    },
  ],
  [
    'a manual run',
    doorOf({ manual: MANUAL }, { turn: { tools: [{ name: 'x' }, { name: 'y' }] } }),
    {
      kind: 'manual',
      body: {
        ...NEW,
        is_new: true,
        store: true,
        ai_model_id: 'm',
        messages: [...MANUAL.messages, { role: 'user', content: 'Hi' }],
        template_message_count: 1,
        prompt_blocks: ['p'],
        tools_replace: [{ name: 'x', own: true }, { name: 'y' }],
      },
    },
  ],
  [
    "a manual run's next turn",
    doorOf({ manual: { modelId: 'm', messages: MANUAL.messages }, conversationId: 'c' }),
    {
      body: {
        ...COMMON,
        conversation_id: 'c',
        is_new: false,
        store: true,
        ai_model_id: 'm',
        messages: [{ role: 'user', content: 'Hi' }],
      },
    },
  ],
])('%s is sent as', (_, door, expected) => {
  expect({ kind: door.kind, id: door.id, body: door.body }).toEqual({ kind: door.kind, id: door.id, ...expected })
})
