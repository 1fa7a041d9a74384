/*
 * Checks, table by table, how a send becomes a request: which target it names, which route it may
 * take, how a caller's fields replace the engine's, and the final kind, id and body. The last
 * table gets its calls from callOf, which supplies a plain first turn, so each row names only what
 * differs. Those calls are made while the table is built, before its tests run.
 */
import { expect, test } from 'vitest'
import { createRunStore } from '../run'
import { createTurnStore } from '../turn'
import type { SendRequest } from './send-request'
import { checkRouteOverride, parseRunTarget, type TurnPieces, turnCallOf, withRequestOverrides } from './turn-body'

// A name without a prefix is an agent, even if a mandate key is there. The key fills in only for
// an empty id after 'mandate:', and without either there is no target.
test.each([
  ['workflow:w', undefined, { kind: 'workflow', id: 'w' }],
  ['a', 'k', { kind: 'agent', id: 'a' }],
  ['mandate:m', 'k', { kind: 'mandate', id: 'm' }],
  ['mandate:', 'k', { kind: 'mandate', id: 'k' }],
  ['mandate:', undefined, null],
  [undefined, undefined, null],
])('%s with %s goes to %j', (agent, mandateKey, target) => expect(parseRunTarget(agent, mandateKey)).toEqual(target))

// A blank route counts as none, and a missing leading slash is added. Parent steps, spaces and a
// double slash at the start are refused. The same agents path passes for an ordinary run and is
// refused for a manual one.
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
  // The override turns b from 2 into 3. Neither route nor request_overrides may remain in the body
  // that is sent.
  const body = { a: 1, b: 2, route: '/x', request_overrides: { b: 3 } }
  expect(withRequestOverrides(body)).toEqual({ a: 1, b: 3 })
})

/**
 * All rows share these two stores, which are there because a send needs them.
 */
const [runStore, messageStore] = [createRunStore(), createTurnStore()]
const FILE = { type: 'file', id: 'f' }
/**
 * Stands for a chat whose earlier messages and first turn the page itself holds, so both must
 * travel with the request.
 */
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

/**
 * The send's conversationId is null by default, which makes a new chat, while the 'c' beside it is
 * the id the chat will have. Rows that set it to 'c' in the send are later turns.
 */
function callOf(send: Partial<SendRequest>, pieces: Partial<TurnPieces> = {}) {
  return turnCallOf({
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
/**
 * The fields of a turn that brings its variables and names its conversation in the body. A plain
 * later turn has only COMMON, since its conversation is the target.
 */
const NEW = { ...COMMON, variables: { v: 1 }, conversation_id: 'c' }

// Values of the screen turn a later turn back into a mandate call, with v as 2 instead of 1. In
// the manual run, template_message_count is 1 because one message stood there before the typed
// one. Tool x is in both lists and the run's own version is kept, while y is added. The next
// manual turn sends only the new words, without the template message.
test.each<[string, ReturnType<typeof callOf>, object]>([
  [
    'a new chat',
    callOf({}),
    { kind: 'mandate', id: 'k', body: { ...NEW, is_new: true, store: true, user_input: 'Hi' } },
  ],
  [
    'a chat that is not kept',
    callOf({ ephemeral: true }),
    { body: { ...NEW, is_new: true, store: false, user_input: 'Hi' } },
  ],
  ['a start without words', callOf({ text: ' ', start: {} }), { body: { ...NEW, is_new: true, store: true } }],
  [
    'a file',
    callOf({ text: '', conversationId: 'c', attachments: [FILE] }),
    { kind: 'conversation', id: 'c', body: { ...COMMON, user_input: [FILE] } },
  ],
  ['a retry', callOf({ conversationId: 'c', retry: true }), { kind: 'conversation', body: { ...COMMON, retry: true } }],
  [
    'values of the screen',
    callOf({ conversationId: 'c' }, { mandateTurn: { mandateKey: 'z', values: { v: 2 } } }),
    { kind: 'mandate', id: 'z', body: { ...NEW, variables: { v: 2 }, is_new: false, store: true, user_input: 'Hi' } },
  ],
  [
    'a sealed chat',
    callOf({ sealed: SEALED }, { sealedPrior: [{ role: 'user' }] }),
    { body: { ...NEW, is_new: false, store: 'sealed', prior_messages: [{ role: 'user' }], user_input: 'Hi' } },
  ],
  [
    'an unsaved chat that the page holds',
    callOf({ unsaved: { id: 'c' } }, { wire: FILLED }),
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
    callOf({ manual: MANUAL }, { turn: { tools: [{ name: 'x' }, { name: 'y' }] } }),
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
    callOf({ manual: { modelId: 'm', messages: MANUAL.messages }, conversationId: 'c' }),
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
])('%s is sent as', (_, call, expected) => {
  // A row that leaves out kind or id takes them from the call itself, so such a row checks only
  // the body.
  expect({ kind: call.kind, id: call.id, body: call.body }).toEqual({ kind: call.kind, id: call.id, ...expected })
})
