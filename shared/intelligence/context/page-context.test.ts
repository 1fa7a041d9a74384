/*
 * Checks which context items a page rule holds back, and what the agent is told of the person's
 * place and clock. The first two tests go from a rule's list of keys to the decision on a single
 * item, where the item's origin and surface count too. The others cover the route brief and the
 * client's values.
 */
import { expect, test, vi } from 'vitest'
import {
  type ContextItemFacts,
  clientContextValue,
  type PageContextRule,
  pageContextWithheldKeys,
  pageContextWithholds,
  routeBriefOf,
} from './page-context'

test('a rule names what it keeps back, but never the person and their documents', () => {
  const keysOf = (rule: PageContextRule) => [...pageContextWithheldKeys(rule)]
  expect(keysOf({ mode: 'off', withheld: ['user', 'route_brief', 'user_scratchpad_1234abcd'] })).toEqual([
    'route_brief',
  ])
  // Without a list in the rule, the mode picks one, and `own` adds `conversation` to what `off`
  // holds back.
  expect([keysOf({ mode: 'own' }), keysOf({ mode: 'off' })].map((keys) => keys.includes('conversation'))).toEqual([
    true,
    false,
  ])
})

const surroundings = { origin: 'surroundings' }
const declared = (surfaceKey: string): ContextItemFacts => ({ surfaceKey, surfaceDeclared: true })

// An empty list still holds back an item from the surroundings, but not the working document. An
// unlisted item without that origin needs a declared surface other than `_default`, and it must be
// the rule's surface if the rule names one.
test.each<[PageContextRule | null, string, ContextItemFacts | undefined, boolean]>([
  [null, 'route_brief', surroundings, false],
  [{ mode: 'off', withheld: [] }, 'weather', surroundings, true],
  [{ mode: 'off', withheld: [] }, 'working_document', surroundings, false],
  [{ mode: 'off' }, 'route_brief', undefined, true],
  [{ mode: 'off' }, 'note', undefined, false],
  [{ mode: 'off' }, 'note', declared('tasks'), true],
  [{ mode: 'off' }, 'note', declared('_default'), false],
  [{ mode: 'off' }, 'note', { surfaceKey: 'tasks' }, false],
  [{ mode: 'off', surface: 'notes' }, 'note', declared('tasks'), false],
  [{ mode: 'off', surface: 'notes' }, 'note', declared('notes'), true],
])('%j with the item "%s" from %j', (rule, key, facts, isWithheld) => {
  expect(pageContextWithholds(rule, key, facts)).toBe(isWithheld)
})

// Beginnings are compared, not whole segments, so `/chat-rooms` counts as chat.
test.each([
  ['/chat-rooms', 'chat'],
  ['/agents', 'agents'],
  ['/intelligence/agents/1', 'agents'],
  ['/', 'home'],
  ['/constructor', 'other'],
])('the path %s is of the kind "%s"', (pathname, kind) => {
  expect(routeBriefOf({ pathname, search: '', title: '' })).toEqual({ url: pathname, title: null, route_kind: kind })
})

test('the agent is told where the person is, and by which clock', () => {
  const tasks = { pathname: '/tasks/1', search: '?view=board', title: 'Tasks' }
  expect([routeBriefOf(tasks), routeBriefOf(tasks, { engineered: true }), routeBriefOf(null)]).toEqual([
    { url: '/tasks/1?view=board', title: 'Tasks', route_kind: 'tasks' },
    { url: '/tasks/1', title: null, route_kind: 'tasks' },
    { url: null, title: null, route_kind: 'server' },
  ])
  // Without a navigator the locale must fall back to `en-US`, whatever the machine's language is.
  vi.stubGlobal('navigator', undefined)
  expect(clientContextValue('chat', new Date(0))).toMatchObject({
    surface: 'chat',
    now: '1970-01-01T00:00:00.000Z',
    locale: 'en-US',
  })
  vi.unstubAllGlobals()
})
