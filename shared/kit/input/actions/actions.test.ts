import { expect, test, vi } from 'vitest'
import { heardConsole } from '../../testing/console'
import {
  type Action,
  type ActionContextOptions,
  type ActionResult,
  createActionContext,
  createActionRegistry,
  DuplicateActionError,
  DuplicateProviderError,
  invokeAction,
  invokeOnlyAction,
} from '.'

const action = (id: string, fields: Partial<Action> = {}): Action => ({
  id,
  label: `Label ${id}`,
  category: 'edit',
  eligible: () => ({ status: 'available' }),
  run() {},
  ...fields,
})
/**
 * The status is typed as a plain string, so that a table can also hold answers that
 * menuEligibility refuses.
 */
const answering = (status: string, sentence?: string, verb?: string) => ({
  eligible: () => ({ status, sentence, verb }),
})

/**
 * Returning never lets it stand in for a provider, a listener, an eligibility test or an invoke
 * alike.
 */
function fail(): never {
  throw new Error('It broke.')
}

/**
 * Without `auth` nobody can sign in, so an action that needs a person is left out for a stranger.
 * Just the detail of a capture is kept, not its error.
 */
function setUp(auth?: object) {
  const captured: unknown[] = []
  const notify = { error: vi.fn() }
  const ports = {
    auth,
    notify,
    diagnostics: { capture: (_: unknown, { detail }: { detail: object }) => void captured.push(detail) },
  }
  return { captured, ports, registry: createActionRegistry({ ports }) }
}

test('a context is derived from the declaration and the item', () => {
  const declaration = {
    surfaceName: 'crm/deals',
    values: [{ name: 'stage' }],
    writeTargets: [{ name: 'note' }, { name: 'amount', itemType: 'deal' }, { name: 'phone', itemType: 'person' }],
    itemTypes: [
      {
        name: 'deal',
        values: [{ name: 'margin', sensitivity: { exportable: false } }],
        writeTargets: [{ name: 'owner' }],
      },
    ],
  }
  // The targets of the item's type come before those of the surface. "phone" belongs to another
  // type and drops out. The margin, which may not be exported, restricts the context.
  expect(createActionContext({ declaration, item: { itemType: 'deal', level: 'row' } })).toMatchObject({
    valueKeys: new Set(['stage', 'deal.margin']),
    scopeChain: ['global', 'crm', 'crm/deals'],
    writable: [{ name: 'owner' }, { name: 'note' }, { name: 'amount' }],
    restricted: true,
    level: 'row',
  })
  // The surface's own name wins over the declaration's. A slash at the start cuts off no area, so
  // "/home" stands twice. Without an item type the margin is out of reach, and nothing is
  // restricted.
  expect(
    createActionContext({ declaration, surface: { surfaceName: '/home' }, item: { readOnly: true } }),
  ).toMatchObject({
    scopeChain: ['global', '/home', '/home'],
    writable: [],
    restricted: false,
  })
  expect(createActionContext().scopeChain).toEqual(['global'])
})

// "Left out" is an ordinary absence that nobody hears of; "captured" is a broken rule or a throw,
// which is left out and reported as well. A greyed action without a reason is merely left out,
// whereas a universal verb without one is captured.
test.for<[string, Partial<Action>, ActionContextOptions, 'offered' | 'left out' | 'captured']>([
  ['plain', {}, {}, 'offered'],
  ['not for menus', { surfaces: ['toolbar'] }, {}, 'left out'],
  ['excluded', {}, { excludedActionIds: ['a'] }, 'left out'],
  ['writes a writable target', { writes: ['x', 'note'] }, { writable: [{ name: 'note' }] }, 'offered'],
  ['writes another target', { writes: ['x'] }, { writable: [{ name: 'note' }] }, 'left out'],
  ['writes while read-only', { writes: ['note'] }, { writable: [{ name: 'note' }], readOnly: true }, 'left out'],
  ['needs a person, has none', { requiresAuth: true }, {}, 'left out'],
  ['needs a person, has one', { requiresAuth: true }, { auth: { authenticated: true } }, 'offered'],
  ['greyed, says why', answering('unavailable', 'Locked.'), {}, 'offered'],
  ['greyed, silent', answering('unavailable', ' '), {}, 'left out'],
  ['a greyed verb', { category: 'clipboard', ...answering('unavailable-verb', 'Nothing.', 'copy') }, {}, 'offered'],
  ['a silent verb', { category: 'clipboard', ...answering('unavailable-verb', '', 'copy') }, {}, 'captured'],
  ['no universal verb', { category: 'clipboard', ...answering('unavailable-verb', 'No.', 'print') }, {}, 'captured'],
  ['a verb of another category', answering('unavailable-verb', 'Nothing.', 'copy'), {}, 'captured'],
  ['a test that throws', { eligible: fail }, {}, 'captured'],
  ['by id only', invokeOnlyAction({ id: 'a', label: 'A', invoke: fail }), {}, 'left out'],
])('in a menu: %s', async ([, fields, context, fate]) => {
  const { registry, captured } = setUp()
  registry.register({ id: 'p', actions: () => [action('a', fields)] })
  expect(await registry.resolve(createActionContext(context))).toHaveLength(fate === 'offered' ? 1 : 0)
  // An action that is left out must leave no trace here, or ordinary absences would fill the
  // diagnostics.
  expect(captured).toEqual(fate === 'captured' ? [{ actionId: 'a', stage: 'eligible' }] : [])
})

// setUp gets an `auth` port here, so the action that needs a person is offered although nobody is
// signed in.
test('providers are asked side by side and keep their order; a failure or a repeated id harms nobody else', async () => {
  const { registry, captured } = setUp({})
  // The slow provider answers only once the quick one, registered last, has been asked. A registry
  // that asked them in turn would never finish this test.
  const lastAsked = Promise.withResolvers<void>()
  registry.register({ id: 'slow', actions: () => lastAsked.promise.then(() => [action('a', { requiresAuth: true })]) })
  registry.register({ id: 'broken', actions: fail })
  registry.register({
    id: 'quick',
    actions() {
      lastAsked.resolve()
      return [action('a'), action('b'), action('c'), action('d', { category: 'view' })]
    },
  })
  const menu = await registry.resolve(createActionContext(), { exclude: ['c'], categories: ['edit'] })
  // "quick" also yields "a", but "slow" comes first in the order of registration and keeps the id.
  // "c" is excluded, and "d" has a category that wasn't asked for.
  expect(menu.map(({ action }) => `${action.provider}/${action.id}`)).toEqual(['slow/a', 'quick/b'])
  // The provider's failure comes first, because repeated ids are looked for only after all
  // providers have answered.
  expect(captured).toEqual([{ providerId: 'broken', stage: 'actions' }, { actionId: 'a' }])
})

test('a taken id is refused, and an old registration cannot remove a newer one', () => {
  const heard = heardConsole()
  const { registry } = setUp()
  const listener = vi.fn()
  // This listener throws at every change; the one behind it must be told all the same.
  registry.subscribe(fail)
  registry.subscribe(listener)
  const provider = { id: 'p', actions: () => [], declaredIds: () => ['a'] }
  const remove = registry.register(provider)
  expect(() => registry.register(provider)).toThrow(new DuplicateProviderError('p'))
  expect(() => registry.register({ ...provider, id: 'q' })).toThrow('registered by provider "p" and again by "q"')
  // One provider that declares an id twice is refused like two that share it.
  expect(() => registry.register({ ...provider, id: 'q', declaredIds: () => ['b', 'b'] })).toThrow(DuplicateActionError)
  remove()
  registry.register(provider)
  // The second call of the old remover finds a newer registration under the same id and must leave
  // it alone.
  remove()
  expect(registry.providers()).toEqual(['p'])
  // Three changes were told: registering, removing and registering again. The refused
  // registrations and the late removal told nobody. The listener that throws put one error on the
  // console for each change.
  expect([listener.mock.calls.length, heard.error.length]).toEqual([3, 3])
})

const failed = (code: string, message: string, retryable: boolean) =>
  ({ ok: false, error: { code, message, retryable } }) as const

// `told` says whether the person is notified and the error captured. An envelope passes through
// untouched, even a failure, since the action has then spoken for itself. A rejection with
// something other than an Error has no message to show, so the label makes the sentence.
test.for<[string, Action['invoke'], ActionResult, told: boolean]>([
  ['an envelope', (input) => ({ ok: true, data: input }), { ok: true, data: 7 }, false],
  ['its own failure', () => failed('own', 'No.', false), failed('own', 'No.', false), false],
  ['no invoke', undefined, failed('not_invocable', '"a" runs only from a menu, not by id.', false), false],
  ['a throw', fail, failed('action_failed', 'It broke.', true), true],
  ['a bare rejection', () => Promise.reject('odd'), failed('action_failed', 'Label a did not finish.', true), true],
  [
    'a bare value',
    () => 7 as never,
    failed('action_failed', '"a" answered without a result envelope ({ ok, data } | { ok: false, error }).', false),
    true,
  ],
])('by id: %s', async ([, invoke, result, told]) => {
  const { registry, ports, captured } = setUp()
  registry.register({ id: 'p', actions: () => [action('a', { invoke })] })
  expect(await invokeAction(registry, 'a', 7, { ports })).toEqual(result)
  expect(ports.notify.error.mock.calls).toEqual(told ? [["Didn't finish", 'Label a: try again, or send feedback']] : [])
  expect(captured).toEqual(told ? [{ actionId: 'a', stage: 'invoke' }] : [])
})

test("the look-up uses the caller's context, and a failed provider makes a miss worth another try", async () => {
  const { registry, ports } = setUp()
  const own = invokeOnlyAction({ id: 'a', label: 'A', invoke: () => ({ ok: true, data: 1 }) })
  // The provider has the action only for an organization, so the default context, which has none,
  // misses it.
  registry.register({ id: 'p', actions: ({ organizationId }) => (organizationId ? [own] : []) })
  expect(await invokeAction(registry, 'a', 0, { ports })).toEqual(
    failed('not_registered', 'No action registered for "a".', false),
  )
  // Nobody declares "a", so every provider is asked. One that failed might have had it, which
  // turns the miss into a failure worth repeating.
  registry.register({ id: 'broken', actions: fail })
  expect(await invokeAction(registry, 'a', 0, { ports })).toEqual(
    failed('lookup_failed', 'Couldn\'t look up "a".', true),
  )
  // `get` answers null for both kinds of miss.
  expect(await registry.get('a')).toBeNull()
  const context = createActionContext({ organizationId: 'o' })
  // The first provider has the action now, and the look-up ends before it reaches the broken one.
  expect(await invokeAction(registry, 'a', 0, { ports, context })).toEqual({ ok: true, data: 1 })
})

test('an action that the caller calls off is neither told nor captured', async () => {
  const { registry, ports, captured } = setUp()
  const caller = new AbortController()
  const invoke: Action['invoke'] = (_, { signal }) => {
    // The signal is aborted before the throw, as when a caller leaves in the middle of a run. The
    // caller still gets a failure with the reason's message.
    caller.abort(new Error('Called off.'))
    throw signal.reason
  }
  registry.register({ id: 'p', actions: () => [action('a', { invoke })] })
  expect(await invokeAction(registry, 'a', 0, { ports, signal: caller.signal })).toEqual(
    failed('action_failed', 'Called off.', true),
  )
  expect([captured, ports.notify.error.mock.calls]).toEqual([[], []])
})
