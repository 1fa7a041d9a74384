/*
 * Runs `DirectiveApply` against small fake hosts and checks what `shown()` answers and how often
 * `confirm` was called. No card is drawn: two instances built from one directive and one host
 * stand for two cards. Outcomes live in module state, by `confirm` and directive key, so every
 * test takes a new directive from `proposal`. Time is faked, and the tests move it on by hand to
 * reach the rechecks.
 */
import { decodeDirective } from '@quendal/content-ir/directives'
import { heardConsole } from '@quendal/kit/testing/console'
import { beforeEach, expect, test, vi } from 'vitest'
import { APPLY_RECHECK_MAX, APPLY_RECHECK_MS, DirectiveApply } from './apply'
import type { ApplyRequest, ApplyStateAnswer, ConfirmAnswer, DirectiveHost } from './host'
import { recordRevision } from './record-revisions'

let number = 0

/**
 * Adds one item with a fresh id to those given, which makes the key unique. That is why the two
 * default items come out as `applied: 3`.
 */
function proposal(directiveClass = 'create', items: object[] = [{ name: 'A' }, { name: 'B' }]) {
  // Outcomes last as long as the page, so each test has a directive of its own.
  const marked = [...items, { id: `row-${++number}` }]
  const decoded = decodeDirective({ __kind: `directive_v1_${directiveClass}_task`, items: marked })
  if (!decoded) throw new Error('The sample is no directive.')
  return decoded
}

const run = (apply: DirectiveApply, again = false) => apply.run({ nounLabel: 'Task', again, isCurrent: () => true })

/**
 * A `confirm` that reports all items as applied, unless `answer` overrides a field. Being a mock,
 * it also keeps the requests it was given.
 */
const confirming = (answer: Partial<ConfirmAnswer> = {}) =>
  vi.fn<(request: ApplyRequest) => Promise<ConfirmAnswer>>(async ({ items }) => ({
    applied: items.length,
    failed: 0,
    ...answer,
  }))

// The rechecks wait by `setTimeout`, so with real timers the tests would have to sit through them.
beforeEach(() => void vi.useFakeTimers())

// The copies go 1, 2, 3: the first run counts as 1 and each forced one adds 1. The first request
// has no `force` at all, and the message arrives trimmed.
test('each run is counted, and only a further one is forced', async () => {
  const confirm = confirming({ message: ' Done. ' })
  const apply = new DirectiveApply(proposal(), 'talk', { confirm })
  expect(apply.shown()).toEqual({ status: 'idle' })
  await run(apply)
  expect(apply.shown()).toMatchObject({ status: 'applied', applied: 3, message: 'Done.', copies: 1 })
  await run(apply, true)
  await run(apply, true)
  expect(apply.shown()).toMatchObject({ copies: 3 })
  expect(confirm.mock.calls.map(([{ force, conversationId }]) => [force, conversationId])).toEqual([
    [undefined, 'talk'],
    [true, 'talk'],
    [true, 'talk'],
  ])
})

// The second press finds the same outcome as before, but with `failed: 1`, so it isn't taken for
// done and `confirm` is called again. Without `again` the copies stay at max(1, 1) + 0 = 1.
test('a retry sends everything again and is no further copy', async () => {
  const confirm = confirming({ applied: 2, failed: 1 })
  const apply = new DirectiveApply(proposal(), null, { confirm })
  await run(apply)
  await run(apply)
  expect(apply.shown()).toMatchObject({ applied: 2, failed: 1, copies: 1 })
  expect(confirm.mock.lastCall?.[0].force).toBeUndefined()
})

test('two cards of one directive share its outcome, and run it once', async () => {
  const { promise, resolve } = Promise.withResolvers<ConfirmAnswer>()
  const confirm = vi.fn(() => promise)
  const questions: ((yes: boolean) => void)[] = []
  const host = { confirm, ask: () => new Promise<boolean>((answer) => questions.push(answer)) }
  const directive = proposal()
  const cards = [new DirectiveApply(directive, null, host), new DirectiveApply(directive, null, host)] as const
  const runs = cards.map((card) => run(card))
  expect(cards.map((card) => card.shown().status)).toEqual(['asking', 'asking'])
  // Both questions get a yes. The first card to go on shares `applying`, and the second sees that
  // after its own question and leaves the run to the first.
  for (const answer of questions) answer(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(cards.map((card) => card.shown().status)).toEqual(['applying', 'applying'])
  // A press during the run is dropped, so the count below stays at 1.
  void run(cards[0])
  resolve({ applied: 3, failed: 0 })
  await Promise.all(runs)
  expect(cards.map((card) => card.shown().status)).toEqual(['applied', 'applied'])
  expect(confirm).toHaveBeenCalledTimes(1)
})

test('a host that brings another `confirm` meanwhile does not make the card forget', async () => {
  const { promise, resolve } = Promise.withResolvers<ConfirmAnswer>()
  const apply = new DirectiveApply(proposal(), null, { confirm: () => promise })
  const running = run(apply)
  const other = confirming()
  // Nothing is shared under the new `confirm`, so from here on the card answers from its own
  // state. That state still says `applying`, which also stops the next press from reaching
  // `other`.
  apply.host = { confirm: other }
  expect(apply.shown().status).toBe('applying')
  await run(apply)
  resolve({ applied: 3, failed: 0 })
  await running
  expect(apply.shown().status).toBe('applied')
  expect(other).not.toHaveBeenCalled()
})

/**
 * Stands for a request whose answer never arrived, so that the caller can't know whether the work
 * was done.
 */
const lost = async (): Promise<never> => {
  throw new Error('Load failed')
}

// Each row gives what the host says about the lost run, the status after the second press, and the
// number of `confirm` calls by then. Only "never ran" leads to a second call; a question that
// fails leaves the error in place.
test.for<[string, () => Promise<ApplyStateAnswer>, string, number]>([
  ['ran', async () => ({ state: 'applied', copies: 1 }), 'applied', 1],
  ['runs still', async () => ({ state: 'in_flight' }), 'finishing', 1],
  ['never ran', async () => ({ state: 'none' }), 'applied', 2],
  ['cannot be asked about', lost, 'error', 1],
])('after a lost answer, a press on a directive that %s', async ([, applyState, status, confirms]) => {
  heardConsole()
  const confirm = confirming()
  confirm.mockImplementationOnce(lost)
  const apply = new DirectiveApply(proposal(), null, { confirm, applyState })
  await run(apply)
  expect(apply.shown()).toEqual({ status: 'error', message: 'Load failed' })
  await run(apply)
  expect([apply.shown().status, confirm.mock.calls.length]).toEqual([status, confirms])
  // Starts a check and stops it at once. In the row that ends in `finishing` this also ends the
  // recheck that the press had started, since a new check stops the one before.
  apply.check()()
})

// Both cards ask the host and both hear that nothing ran. The first then starts the run, and the
// second finds the shared outcome changed and stands back: one lost call and one more make 2.
test('two cards that are pressed after a failure run the directive once more, and not twice', async () => {
  const confirm = confirming()
  confirm.mockImplementationOnce(lost)
  const host = { confirm, applyState: async () => ({ state: 'none' }) }
  const directive = proposal()
  const cards = [new DirectiveApply(directive, null, host), new DirectiveApply(directive, null, host)] as const
  await run(cards[0])
  await Promise.all(cards.map((card) => run(card)))
  expect([confirm.mock.calls.length, ...cards.map((card) => card.shown().status)]).toEqual([2, 'applied', 'applied'])
})

test('a directive that still ran after its answer was lost is followed to its end, on all cards', async () => {
  let state = 'in_flight'
  const host = { confirm: lost, applyState: async () => ({ state }) }
  const directive = proposal()
  const cards = [new DirectiveApply(directive, null, host), new DirectiveApply(directive, null, host)] as const
  await run(cards[0])
  await run(cards[0])
  // `finishing` belongs to the pressed card alone and covers the shared error there. The other
  // card goes on showing that error until the end of the run is shared.
  expect(cards.map((card) => card.shown().status)).toEqual(['finishing', 'error'])
  await vi.advanceTimersByTimeAsync(APPLY_RECHECK_MS)
  state = 'applied'
  await vi.advanceTimersByTimeAsync(APPLY_RECHECK_MS)
  expect(cards.map((card) => card.shown().status)).toEqual(['applied', 'applied'])
})

// Ending at read 3 takes three reads. A directive that never ends is read once and then 30 times
// more, 31 in all, before the card gives up and goes idle.
test.for([
  [3, 'applied', 3],
  [Number.POSITIVE_INFINITY, 'idle', APPLY_RECHECK_MAX + 1],
] as const)('a directive in flight that ends at read %d is then %s', async ([endsAt, status, reads]) => {
  // The mock notes a call before it runs it, so the length includes the current read.
  const applyState = vi.fn(async () => ({ state: applyState.mock.calls.length >= endsAt ? 'applied' : 'in_flight' }))
  const apply = new DirectiveApply(proposal(), null, { applyState })
  expect(apply.shown().status).toBe('checking')
  apply.check()
  await vi.advanceTimersByTimeAsync(1)
  expect(apply.shown().status).toBe('finishing')
  await vi.advanceTimersByTimeAsync(APPLY_RECHECK_MS * 2 * APPLY_RECHECK_MAX)
  expect([apply.shown().status, applyState.mock.calls.length]).toEqual([status, reads])
})

// With `reportError` on the host the failure goes there, and the card falls back from `checking`
// to `idle` instead of waiting on.
test('an unreadable state is reported, and the directive can be applied', async () => {
  const reportError = vi.fn()
  const directive = proposal()
  const apply = new DirectiveApply(directive, null, { applyState: lost, reportError })
  apply.check()
  await vi.advanceTimersByTimeAsync(1)
  expect(apply.shown().status).toBe('idle')
  expect(reportError.mock.calls).toEqual([
    [`[kind-directives] Could not read whether ${directive.slug} was already applied: Load failed`],
  ])
})

test('a question that fails is told, also over an earlier outcome, and nothing is run', async () => {
  const confirm = confirming()
  const host: DirectiveHost = { confirm }
  const apply = new DirectiveApply(proposal(), null, host)
  await run(apply)
  // The error carries no text, so the card has to use its own wording.
  host.ask = async () => {
    throw new Error('')
  }
  await run(apply, true)
  const message = 'We could not ask you to confirm this, so nothing was done.'
  expect(apply.shown()).toEqual({ status: 'error', message })
  host.ask = async () => true
  // The yes puts the card back to the shared outcome, which is applied without failures. A press
  // without `again` then runs nothing, and `confirm` stays at 1 call.
  await run(apply)
  expect([apply.shown().status, confirm.mock.calls.length]).toEqual(['applied', 1])
})

// A no to the first question leads back to `idle`, a no to the question before another run back to
// the earlier outcome with its count.
test('a no leaves things as they were', async () => {
  const host: DirectiveHost = { confirm: confirming(), ask: async () => false }
  const apply = new DirectiveApply(proposal(), null, host)
  await run(apply)
  expect(apply.shown()).toEqual({ status: 'idle' })
  host.ask = async () => true
  await run(apply)
  host.ask = async () => false
  await run(apply, true)
  expect(apply.shown()).toMatchObject({ status: 'applied', copies: 1 })
})

test('whoever shows a record that a directive touched reads it again, also after a failure', async () => {
  const [updated, made] = [`updated-${++number}`, `made-${number}`]
  const records = [{ noun: 'task', id: made }]
  const directive = proposal('update', [{ id: updated, name: 'A' }])
  await run(new DirectiveApply(directive, null, { confirm: confirming({ records }) }))
  // Another `confirm` means another set of outcomes, so the directive runs a second time. This run
  // fails, yet its target is bumped again and reaches 2; the made record was named only in the
  // first answer and stays at 1.
  await run(new DirectiveApply(directive, null, { confirm: lost }))
  expect([recordRevision(updated), recordRevision(made)]).toEqual([2, 1])
})
