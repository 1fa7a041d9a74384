/*
 * Checks how a deck and a pretend host come to agree on each card's answer while writes are slow,
 * fail, get lost or are undone. A test builds the host, opens a binding over its source and a
 * controller over that binding, commits steps, and compares what the deck shows with what the host
 * holds. The fate function is asked anew as writes go out, so changing a variable or shifting a
 * list decides how the next ones end. The clock is fake and moves only when a test advances it.
 * The last test does all this at random, with a model of what the person meant as the measure.
 */
import { stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type { AnswerDetail, Choice, DeckOp, PartMark, Proposal } from '@quendal/design-system/deck-rules/records'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DeckController } from './deck-controller'
import { ProposalBinding } from './proposal-binding'
import type { ProposalSource } from './source'
import { type Fate, PretendHost } from './testing/pretend-host'
import { WriteTimeoutError } from './write-limit'

beforeEach(() => {
  // A promise that waits for a timer stays pending until the test moves the clock, so slow writes
  // are started without await and the clock is advanced first.
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

const YES_NO: readonly Choice[] = [
  { id: 'yes', label: 'Yes' },
  { id: 'no', label: 'No' },
  { id: 'later', label: 'Later', later: true },
]

const cards = (count: number): Proposal[] =>
  Array.from({ length: count }, (_, at) => ({ id: `c${at + 1}`, title: `Card ${at + 1}`, value: '' }))

/**
 * Opens the binding before the controller that reads from it. The view is the controller's read
 * function, not a snapshot: call it again after each change.
 */
function deckOf(source: ProposalSource) {
  const binding = new ProposalBinding(source)
  const controller = new DeckController(binding)
  const close = [binding.open(), controller.open()]
  return {
    binding,
    controller,
    view: controller.read,
    close: () => {
      for (const end of close) end()
    },
  }
}

const giving = (itemId: string, answer: string | null, detail?: AnswerDetail): DeckOp => ({
  kind: 'answer',
  itemId,
  answer,
  ...(detail && { detail }),
})

type Deck = ReturnType<typeof deckOf>

/**
 * The inverse is read from the state before the commit changes it, so undo returns to the answer
 * shown until now, or to none. An answer of later also puts the card back in the queue.
 */
const give = ({ controller }: Deck, itemId: string, answer: string, detail?: AnswerDetail) =>
  controller.commit({
    ops: [giving(itemId, answer, detail)],
    inverse: [giving(itemId, controller.read().state.answers[itemId] ?? null)],
    from: null,
    requeue: answer === 'later',
  })

/**
 * Moves the clock by nothing: pending promises and timers that are already due run, while a slow
 * write stays under way.
 */
const settled = () => vi.advanceTimersByTimeAsync(0)

test('answers show at once and are written one after the other', async () => {
  const host = new PretendHost({ proposals: cards(3), answers: YES_NO, fate: () => 'slow' })
  const deck = deckOf(host.source())
  for (const id of ['c1', 'c2', 'c3']) void give(deck, id, 'yes')
  expect(deck.view().state.answers).toEqual({ c1: 'yes', c2: 'yes', c3: 'yes' })
  await settled()
  // All three answers show already, but only the first has gone out. The next waits until that one
  // has ended.
  expect(host.calls).toHaveLength(1)
  // Leaves 1500 ms for each of the three writes, which run one after the other.
  await vi.advanceTimersByTimeAsync(4500)
  expect([...host.held.keys()]).toEqual(['c1', 'c2', 'c3'])
  await vi.advanceTimersByTimeAsync(6000)
  expect(deck.view().state.answers).toEqual({ c1: 'yes', c2: 'yes', c3: 'yes' })
})

test('fifty answers over a slow line are all saved, and one refusal takes none of the others back', async () => {
  const proposals = cards(50)
  const host = new PretendHost({
    proposals,
    answers: YES_NO,
    fate: (_, id) => (id === 'c7' ? 'refused' : 'slow'),
  })
  const deck = deckOf(host.source())
  const given = deck.controller.commit({
    ops: proposals.map(({ id }) => giving(id, 'yes')),
    inverse: proposals.map(({ id }) => giving(id, null)),
    from: null,
  })
  // The clock must move before the await below, or the slow writes would never end. 50 times 1500
  // ms is enough for all of them in a row.
  await vi.advanceTimersByTimeAsync(50 * 1500)
  // The step counts as given although one card in it was refused. What became of c7 is told by the
  // refusals, not by this result.
  expect(await given).toBe(true)
  expect(host.held.size).toBe(49)
  expect(deck.view().state.answers.c7).toBeUndefined()
  expect([...deck.view().refusals.values()].map(({ itemId }) => itemId)).toEqual(['c7'])
})

test('each refused card keeps its answer and its words until the host has them', async () => {
  let fate: Fate = 'refused'
  const host = new PretendHost({ proposals: cards(3), answers: YES_NO, fate: () => fate })
  const deck = deckOf(host.source())
  expect(await give(deck, 'c1', 'yes', { words: 'one' })).toBe(false)
  fate = 'notGiven'
  // A declined answer resolves to true, where the refused one above gave false. Both cards show
  // unanswered all the same, and both keep a refusal that can be retried.
  expect(await give(deck, 'c2', 'no', { words: 'two' })).toBe(true)
  expect(deck.view().state.answers).toEqual({})
  fate = 'taken'
  for (const id of ['c1', 'c2']) {
    const refusal = deck.controller.refusalOf(id)
    if (refusal) await deck.controller.retryRefusal(refusal)
  }
  expect(Object.fromEntries(host.held)).toEqual({
    c1: { answer: 'yes', detail: { words: 'one' } },
    c2: { answer: 'no', detail: { words: 'two' } },
  })
  expect(deck.view().refusals.size).toBe(0)
})

const heldAnswers = ({ held }: PretendHost) => Object.fromEntries([...held].map(([id, { answer }]) => [id, answer]))

/**
 * Lets stepOfOps work out the inverse from the state shown now, so a step over several cards can
 * be undone as one.
 */
const giveAll = ({ controller }: Deck, ids: readonly string[], answer: string) =>
  controller.commit(
    stepOfOps(
      controller.read().state,
      ids.map((id) => giving(id, answer)),
      () => undefined,
    ),
  )

test('a failed undo of several, tried again, leaves what was answered since', async () => {
  let fate: Fate = 'taken'
  const host = new PretendHost({ proposals: cards(3), answers: YES_NO, fate: () => fate })
  const deck = deckOf(host.source())
  await giveAll(deck, ['c1', 'c2', 'c3'], 'yes')
  fate = 'refused'
  deck.controller.undo()
  await deck.controller.whenSettled()
  fate = 'taken'
  await give(deck, 'c2', 'no')
  const refusal = deck.controller.refusalOf('c1')
  // The refusal of c1 stands for the whole failed undo, so one retry takes back c1 and c3 as well.
  // c2 is left out because it was answered no in the meantime, which leaves only c2 at the host.
  if (refusal) await deck.controller.retryRefusal(refusal)
  expect([heldAnswers(host), deck.view().refusals.size]).toEqual([{ c2: 'no' }, 0])
})

test('an undo that the host declines is not done, and says why', async () => {
  let fate: Fate = 'taken'
  const host = new PretendHost({ proposals: cards(1), answers: YES_NO, fate: () => fate })
  const deck = deckOf(host.source())
  await give(deck, 'c1', 'yes')
  fate = 'notGiven'
  deck.controller.undo()
  await deck.controller.whenSettled()
  // The host still has yes, so the card must go on showing it. The undo stays possible, and its
  // refusal is marked as one of an undo.
  expect(deck.view()).toMatchObject({ state: { answers: { c1: 'yes' } }, notice: 'Someone else was faster.' })
  expect([deck.controller.refusalOf('c1')?.isUndo, deck.view().canUndo]).toEqual([true, true])
})

test('what a host declines of several is told apart from what fails', async () => {
  const fates: Readonly<Record<string, Fate>> = { c1: 'notGiven', c2: 'refused' }
  const host = new PretendHost({ proposals: cards(3), answers: YES_NO, fate: (_, id) => fates[id] ?? 'taken' })
  const deck = deckOf(host.source())
  await giveAll(deck, ['c1', 'c2', 'c3'], 'yes')
  expect([...deck.view().refusals.values()].map(({ itemId, sentence }) => [itemId, sentence])).toEqual([
    ['c1', 'Someone else was faster.'],
    ['c2', 'This answer is not allowed here.'],
  ])
  expect(deck.view().state.answers).toEqual({ c3: 'yes' })
})

test.for(['answerMany', 'change'] as const)('the same cards can be accepted twice by %s', async (call) => {
  const fates: Fate[] = ['lost']
  const host = new PretendHost({ proposals: cards(2), answers: YES_NO, fate: () => fates.shift() ?? 'taken' })
  // Hands the deck just one of the two calls that take several cards, so each of them is tried by
  // itself.
  const deck = deckOf(host.source({ [call]: host[call] }))
  await giveAll(deck, ['c1', 'c2'], 'yes')
  await give(deck, 'c1', 'no')
  // This step is the same as the first, whose write was lost, but c1 has become no in between. If
  // it passed for a repeat of the first, c1 would stay at no.
  await giveAll(deck, ['c1', 'c2'], 'yes')
  expect(heldAnswers(host)).toEqual({ c1: 'yes', c2: 'yes' })
})

test('a failure of what was undone or changed since is neither shown nor tried again', async () => {
  const fates: Fate[] = ['slow', 'taken']
  const host = new PretendHost({ proposals: cards(1), answers: YES_NO, fate: () => fates.shift() ?? 'taken' })
  const source = host.source()
  const deck = deckOf({
    ...source,
    // The host takes the answer first and the call fails only afterwards. By the time yes fails,
    // no has already been given for the same card.
    answer: async (...call) => {
      await source.answer(...call)
      if (call[1] === 'yes') throw new Error('No room')
    },
  })
  void give(deck, 'c1', 'yes')
  const second = give(deck, 'c1', 'no')
  await vi.advanceTimersByTimeAsync(2000)
  await second
  expect([deck.view().refusals.size, deck.view().state.answers.c1]).toEqual([0, 'no'])
})

test('a retry after a lost response goes out under its old key, a new answer under a new one', async () => {
  const keys: string[] = []
  const source = new PretendHost({ proposals: cards(1), answers: YES_NO }).source()
  const deck = deckOf({
    ...source,
    answer: (_, __, ___, { key }) => {
      keys.push(key)
      if (keys.length === 1) throw new TypeError('Failed to fetch')
    },
  })
  for (const answer of ['yes', 'yes', 'yes', 'no']) await give(deck, 'c1', answer)
  // Each key is replaced by the place where it first occurred. The second call repeats the key of
  // the first, whose response was lost, hence 0, 0. The third gives yes again, but after a
  // success, so it has a key of its own, as has the no.
  expect(keys.map((key) => keys.indexOf(key))).toEqual([0, 0, 2, 3])
})

test('a silent host: after 30 s the card shows unanswered, and another answer waits for the old call', async () => {
  const calls: string[] = []
  const first = Promise.withResolvers<void>()
  const source = new PretendHost({ proposals: cards(1), answers: YES_NO }).source()
  const deck = deckOf({
    ...source,
    answer: async (_, answer, __, { signal }) => {
      calls.push(answer)
      // A host can note on the signal what it is waiting for, and the timeout error reports it as
      // waiting_on. Symbol.for gives the same symbol everywhere, so neither side has to import it.
      Reflect.set(signal, Symbol.for('orvek.deckWrite.waitingOn'), 'the lock')
      if (calls.length === 1) await first.promise
    },
  })
  const outcome = give(deck, 'c1', 'yes')
  await vi.advanceTimersByTimeAsync(8005)
  // Past 8 s the answer still shows as being saved and is counted as unsaved. It is given up only
  // at 30 s.
  expect([deck.view().unsaved, [...deck.view().saving]]).toEqual([1, ['c1']])
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await outcome).toBe(false)
  const { cause, sentence } = deck.controller.refusalOf('c1') ?? {}
  expect(cause).toBeInstanceOf(WriteTimeoutError)
  expect((cause as WriteTimeoutError).details).toEqual({ waited_ms: 30_000, waiting_on: 'the lock' })
  expect(sentence).toBeTruthy()
  const second = give(deck, 'c1', 'no')
  await vi.advanceTimersByTimeAsync(5000)
  // The deck has given up on yes, but that call has not returned and might still land. Sending no
  // now could let yes overwrite it, so no waits until the first call ends.
  expect(calls).toEqual(['yes'])
  first.resolve()
  await second
  expect([calls, deck.view().state.answers.c1]).toEqual([['yes', 'no'], 'no'])
})

test('a closed deck writes on, and a notice tells what failed and gives it again', async () => {
  const toasts = recordToasts()
  let fate: Fate = 'slow'
  const host = new PretendHost({ proposals: cards(2), answers: YES_NO, fate: () => fate })
  const deck = deckOf(host.source())
  void give(deck, 'c1', 'yes')
  void give(deck, 'c2', 'yes')
  deck.close()
  await settled()
  // The write of c1 is already under way as a slow one, so the change hits only c2, whose turn
  // comes later.
  fate = 'refused'
  await vi.advanceTimersByTimeAsync(3000)
  expect([...host.held.keys()]).toEqual(['c1'])
  const [[level, title, options] = []] = toasts as [
    string,
    string,
    { description: string; action: { onClick(): void } },
  ][]
  expect([level, title, options?.description]).toEqual(['error', 'Not saved', expect.stringContaining('“Card 2”')])
  fate = 'taken'
  options?.action.onClick()
  await settled()
  expect([...host.held.keys()]).toEqual(['c1', 'c2'])
  // Once both answers are saved, a closed deck must leave no timer behind.
  expect(vi.getTimerCount()).toBe(0)
})

test('what a closed deck still writes never comes after, nor is offered over, the answer of a newer deck', async () => {
  const toasts = recordToasts()
  const fates: Fate[] = ['refused', 'slow', 'slow']
  const host = new PretendHost({ proposals: cards(3), answers: YES_NO, fate: () => fates.shift() ?? 'taken' })
  const closed = deckOf(host.source())
  for (const id of ['c1', 'c2', 'c3']) void give(closed, id, 'yes')
  // By now c1 has been refused and c2 is under way. c3 still waits its turn, so the deck closes
  // with one card in each condition.
  await settled()
  closed.close()
  await settled()
  const notice = (toasts[0]?.[2] as { id: string } | undefined)?.id

  const deck = deckOf(host.source())
  for (const id of ['c1', 'c2']) void give(deck, id, 'no')
  await vi.advanceTimersByTimeAsync(4000)
  expect([...host.held].map(([id, { answer }]) => `${id} ${answer}`).toSorted()).toEqual(['c1 no', 'c2 no', 'c3 yes'])
  // Answering c1 in the newer deck dismisses the notice about its refusal. Otherwise its action
  // could put the old yes over the new no.
  expect(toasts.slice(1)).toEqual([['dismiss', notice]])
})

test('what a closed deck has given up, and the host may take yet, holds back the same card in a newer deck', async () => {
  recordToasts()
  const fates: Fate[] = ['silent']
  // The call goes on after it is aborted and lands at 60 s, well after the 30 s at which the deck
  // gives up.
  const options = { landsAfterMs: 60_000, ignoresSignal: true, fate: () => fates.shift() ?? 'taken' }
  const host = new PretendHost({ proposals: cards(2), answers: YES_NO, ...options })
  const closed = deckOf(host.source())
  void give(closed, 'c1', 'yes')
  closed.close()
  await vi.advanceTimersByTimeAsync(40_000)

  const deck = deckOf(host.source())
  void give(deck, 'c1', 'no')
  deck.controller.undo()
  // 40 s and 25 s make 65 s, just past the landing at 60 s. Only then may the no and its undo go
  // out, in that order, so that the late yes does not remain.
  await vi.advanceTimersByTimeAsync(25_000)
  expect([host.calls.slice(1), host.held.size]).toEqual([['answer no c1 taken', 'takeBack c1 taken'], 0])
})

test('undo takes back, and a later card comes last', async () => {
  const host = new PretendHost({ proposals: cards(3), answers: YES_NO })
  const deck = deckOf(host.source())
  await give(deck, 'c1', 'yes')
  await give(deck, 'c2', 'later')
  expect(deck.view().items.map(({ id }) => id)).toEqual(['c1', 'c3', 'c2'])
  expect([...deck.view().setAside]).toEqual(['c2'])
  deck.controller.undo()
  // The card is no longer set aside as soon as undo is called. Its place in the order is checked
  // only after the write has settled.
  expect([...deck.view().setAside]).toEqual([])
  await settled()
  expect(deck.view().items.map(({ id }) => id)).toEqual(['c1', 'c2', 'c3'])
  deck.controller.undo()
  await settled()
  // With both steps undone the history is empty, and a further undo returns null.
  expect([deck.view().state.answers, host.held.size, deck.controller.undo()]).toEqual([{}, 0, null])
})

test('undo takes back what was marked here, and leaves what others have marked on the card since', async () => {
  const mark = (start: number, answer = 'yes'): PartMark => ({
    ...{ start, end: start, categories: [], suggested: null, answer },
  })
  let marked = [mark(0), mark(2)]
  const host = new PretendHost({ proposals: cards(1), answers: YES_NO })
  const keep = (_: unknown, parts: readonly PartMark[]) => {
    marked = [...parts]
  }
  // Built anew at each call, so that it carries the marks as they are at that moment.
  const source = () => host.source({ marked: { c1: marked }, mark: keep })
  const deck = deckOf(source())
  const op: DeckOp = { kind: 'parts', itemId: 'c1', parts: [mark(0), mark(2, 'no'), mark(4)] }
  await deck.controller.commit(stepOfOps(deck.view().state, [op], () => undefined))
  marked = [...marked, mark(6)]
  deck.binding.setSource(source())
  deck.controller.undo()
  await settled()
  // Undo reverses only what the step changed: part 2 goes from no back to yes, and part 4, which
  // was new, goes away. Part 6 came from elsewhere and stays. Writing back the old list as a whole
  // would lose it.
  expect(marked).toEqual([mark(0), mark(2), mark(6)])
})

test('a final step ends the history, which returns when the host refuses it', async () => {
  let fate: Fate = 'taken'
  const host = new PretendHost({ proposals: cards(2), answers: YES_NO, fate: () => fate })
  const deck = deckOf(host.source())
  await give(deck, 'c1', 'yes')
  fate = 'refused'
  const final = deck.controller.commit({
    ops: [giving('c2', 'yes')],
    inverse: [giving('c2', null)],
    from: null,
    final: true,
  })
  // Read before the write has ended: the history closes at once, on the expectation that the host
  // will take the step.
  expect([deck.view().canUndo, deck.view().lastFinal]).toEqual([false, true])
  await final
  expect([deck.view().canUndo, deck.view().lastFinal]).toEqual([true, false])
})

// Each row has a name, the first source, what changes in it, and the order expected. Resuming at
// c4 puts the answered c2 first, then c4 and c5, then the open cards that were passed over, c1 and
// c3.
test.for([
  ['resume at the fourth', { resumeAt: 'c4', answered: { c2: 'yes' } }, undefined, 'c2 c4 c5 c1 c3'],
  ['resume at the first', { resumeAt: 'c1' }, undefined, 'c1 c2 c3 c4 c5'],
  [
    'dealt again',
    { dealKey: 1 },
    {
      dealKey: 2,
      proposals: cards(5)
        .filter((_, at) => at % 2 === 0)
        .reverse(),
    },
    'c5 c3 c1',
  ],
  ['dealt with a new one on top', { dealKey: 1 }, { dealKey: 2, proposals: cards(6).slice(4).reverse() }, 'c6 c5'],
  ['a card dropped', {}, { proposals: cards(4) }, 'c1 c2 c3 c4'],
] as const)('%s', ([, first, then, order]) => {
  const source = new PretendHost({ proposals: cards(5), answers: YES_NO }).source(first)
  const { binding } = deckOf(source)
  if (then) binding.setSource({ ...source, ...then })
  expect(
    binding
      .read()
      .items.map(({ id }) => id)
      .join(' '),
  ).toBe(order)
})

test('what went with an answer stays when the host lists the answer alone', async () => {
  const host = new PretendHost({ proposals: cards(1), answers: YES_NO })
  const deck = deckOf(host.source())
  await give(deck, 'c1', 'yes', { degree: 4 })
  // This source lists yes for c1 without its degree. The deck has to keep the degree from its own
  // memory, even after the mark has been confirmed.
  deck.binding.setSource(host.source())
  await vi.advanceTimersByTimeAsync(7000)
  expect(deck.view().state).toMatchObject({ answers: { c1: 'yes' }, details: { c1: { degree: 4 } } })
})

test('an unchanged source gives the same objects', async () => {
  const source = new PretendHost({ proposals: cards(3), answers: YES_NO }).source()
  const { binding } = deckOf(source)
  const before = binding.read()
  // A new object with the same members, as a page passes on each drawing. The binding must compare
  // the members, or each drawing would count as a change.
  binding.setSource({ ...source })
  expect(binding.read()).toBe(before)
})

test('a card of a new version is dealt again while the host does not list its answer', async () => {
  const proposals = cards(2).map((card) => ({ ...card, version: 1 }))
  const source = new PretendHost({ proposals, answers: YES_NO, fate: () => 'forgotten' }).source()
  const deck = deckOf(source)
  await give(deck, 'c1', 'yes')
  deck.binding.setSource({ ...source, proposals: proposals.map((card) => ({ ...card, version: 2 })) })
  // The answer was given to version 1, so it does not hold for version 2. The card counts as dealt
  // again once and goes behind c2.
  expect([deck.view().state.answers, deck.binding.read().dealtAgain]).toEqual([{}, { c1: 1 }])
  expect(deck.view().items.map(({ id }) => id)).toEqual(['c2', 'c1'])
})

test('more cards are asked for in time; the end is the total, and a card that never comes is an error', async () => {
  const load = vi.fn()
  const source = new PretendHost({ proposals: cards(4), answers: YES_NO }).source({ more: { load, total: 5 } })
  const deck = deckOf(source)
  // Four open cards are enough. The first answer leaves three, and that is when more are asked
  // for.
  expect(load).not.toHaveBeenCalled()
  await give(deck, 'c1', 'yes')
  expect(load).toHaveBeenCalledOnce()
  for (const id of ['c2', 'c3', 'c4']) await give(deck, id, 'yes')
  // All four cards are answered but the total is 5, so the deck waits for one more instead of
  // showing the end. After 30 s the wait becomes an error, which the arrival of c5 clears.
  expect(deck.view().status).toBe('loading')
  await vi.advanceTimersByTimeAsync(30_000)
  expect([deck.view().status, deck.view().readError]).toEqual(['error', new Error('The next card did not come.')])
  deck.binding.setSource({ ...source, proposals: cards(5) })
  expect(deck.view().status).toBe('ready')
  await give(deck, 'c5', 'yes')
  // Five answers match the total, so the deck is at its end and does not go back to loading.
  expect(deck.view().status).toBe('ready')
})

test('a receipt that comes late is told, and one that fails too', async () => {
  const receipt = Promise.withResolvers<string>()
  const source = new PretendHost({ proposals: cards(2), answers: YES_NO }).source()
  // The answer itself is taken at once, and only the receipt is still to come. The deck calls it
  // slow after 8 s and failed after 30 s.
  const deck = deckOf({ ...source, answer: async () => ({ later: receipt.promise }) })
  await give(deck, 'c1', 'yes')
  expect(deck.view().lateReceipts.get('c1')).toEqual({ status: 'waiting', text: null })
  await vi.advanceTimersByTimeAsync(8000)
  expect(deck.view().lateReceipts.get('c1')?.slow).toBe(true)
  receipt.resolve('Filed')
  await settled()
  expect([deck.view().lateReceipts.get('c1'), deck.view().receipt]).toEqual([
    { status: 'done', text: 'Filed' },
    'Filed',
  ])
  const never = deckOf({ ...source, answer: async () => ({ later: new Promise(() => undefined) }) })
  await give(never, 'c1', 'yes')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(never.view().lateReceipts.get('c1')?.status).toBe('failed')
})

/** A small generator, so that a failed walk can be walked again. */
function seeded(seed: number) {
  let state = seed
  return (below: number) => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648
    // Gives a whole number from 0 up to, but not including, the bound. With seed 1 the state
    // becomes 1103527590, about 0.514 of the modulus, so a bound of 20 gives 10.
    return Math.floor((state / 2_147_483_648) * below)
  }
}

/** Hands lists on in their order, some of them late. */
function inOrder(random: (below: number) => number) {
  let lastAt = 0
  return (deliver: () => void) => {
    // About half the lists get no delay, the rest up to 5 s, but none comes before the one ahead
    // of it. If one is due at 3000 ms and the next is made at 1000 ms without delay, that one is
    // also set for 3000 ms.
    lastAt = Math.max(lastAt, performance.now() + random(2) * random(5000))
    setTimeout(deliver, lastAt - performance.now())
  }
}

/**
 * A person answers, undoes, tries again and closes decks at random, one card or several at a time, over a host that
 * fails in every way. In the end it has to hold what the person did last to each card.
 */
async function walk(seed: number): Promise<void> {
  const random = seeded(seed)
  const ids = cards(4).map(({ id }) => id)
  const fates: readonly Fate[] = [
    ...['taken', 'taken', 'taken', 'slow', 'lost', 'dropped', 'silent', 'refused', 'notGiven', 'forgotten'],
  ] as Fate[]
  let isHealed = false
  const host: PretendHost = new PretendHost({
    proposals: cards(4),
    answers: YES_NO,
    // Fates are drawn from the seeded generator too, so adding or moving any draw changes the
    // whole walk for a given seed.
    fate: () => (isHealed ? 'taken' : (fates[random(fates.length)] ?? 'taken')),
    landsAfterMs: 25_000 + random(20_000),
    ignoresSignal: seed % 2 === 1,
    onChange: () => random(2) === 0 && list(),
  })
  // By the seed's remainder on division by 3, the host takes cards singly, through answerMany or
  // through change.
  const takesSeveral = [{}, { answerMany: host.answerMany }, { change: host.change }][seed % 3]
  const sourceOf = () => host.source(takesSeveral)
  let deck = deckOf(sourceOf())
  const later = inOrder(random)
  function list(): void {
    // Deck and source are fixed now, not at delivery, so a late list really is an old one and is
    // dropped if its deck has been replaced.
    const [{ binding }, source] = [deck, sourceOf()]
    // A closed deck reads no more lists, and a new one none that is older than its own.
    later(() => binding === deck.binding && binding.setSource(source))
  }
  const closed: Deck[] = []
  const meant = new Map<string, string | null>(ids.map((id) => [id, null]))
  // A deck that opens while others still write shows less than the host will have. Whoever undoes there means what
  // the card was before, and has not seen what that is.
  const unseen = new Set<string>()
  const unclear = new Set<string>()
  // Keeps the model: the last answer given or restored is what the host must end up with. An undo
  // on an unseen card makes the expectation unclear, and a plain answer makes it clear again.
  const mean = (ops: readonly DeckOp[], isUndo: boolean) => {
    for (const op of ops) {
      if (op.kind !== 'answer') continue
      const { itemId, answer } = op
      meant.set(itemId, answer)
      if (isUndo && unseen.has(itemId)) unclear.add(itemId)
      else unclear.delete(itemId)
    }
  }
  const heldOf = (id: string) => host.held.get(id)?.answer ?? null
  const did: string[] = []
  const retryAll = async ({ controller }: Deck) => {
    for (const refusal of controller.read().refusals.values()) await controller.retryRefusal(refusal)
  }

  for (let step = 0; step < 25; step++) {
    const done = random(20)
    if (done < 10) {
      const first = random(4)
      // Takes one to four neighbouring cards. The slice stops at the end of the list, so a start
      // at c4 gives only that card.
      const several = ids.slice(first, first + 1 + random(2) * random(4))
      const answer = random(2) === 0 ? 'yes' : 'no'
      const ops = several.map((id) => giving(id, answer))
      mean(ops, false)
      did.push(`${answer} ${several.join('+')}`)
      void deck.controller.commit(stepOfOps(deck.view().state, ops, () => undefined))
    } else if (done < 14) {
      const undone = deck.controller.undo()
      mean(undone?.inverse ?? [], true)
      did.push(`undo ${undone?.inverse.map((op) => op.kind === 'answer' && `${op.itemId} ${op.answer}`).join('+')}`)
    } else if (done < 16) {
      const refusal = deck.controller.refusalOf(ids[random(4)] ?? '')
      // The model is not touched here: a retry repeats what the person already meant.
      if (refusal) void deck.controller.retryRefusal(refusal)
      if (refusal) did.push(`retry ${refusal.itemId}`)
    } else if (done < 19) {
      // Up to 40 s, so some waits run past the 30 s limit of a write and others end in the middle
      // of one.
      const waited = random(40_000)
      await vi.advanceTimersByTimeAsync(waited)
      did.push(`wait ${waited}`)
    } else {
      deck.close()
      closed.push(deck)
      // Either no wait or 2000 s: the next deck opens while the old one may still be writing, or
      // long afterwards.
      const waited = random(2) * 2_000_000
      await vi.advanceTimersByTimeAsync(waited)
      did.push(`close, wait ${waited}`)
      host.relist()
      deck = deckOf(sourceOf())
      unseen.clear()
      const isUnsettled = closed.some(({ controller }) => controller.isWriting())
      // While any closed deck is still writing, no card counts as seen. Otherwise only those count
      // as unseen whose shown answer differs from the one held.
      for (const id of ids) if (isUnsettled || (deck.view().state.answers[id] ?? null) !== heldOf(id)) unseen.add(id)
    }
  }
  // Lets everything still under way land or be given up before the host is healed, so that the
  // retries meet only what is left.
  await vi.advanceTimersByTimeAsync(2_000_000)
  isHealed = true
  host.relist()
  deck.binding.setSource(sourceOf())
  for (const one of [...closed, deck]) await retryAll(one)
  await vi.advanceTimersByTimeAsync(10_000)

  const story = `walk ${seed}: ${did.join(', ')}\n${host.calls.join(', ')}`
  // Where the person could not know what the undo would restore, the host's own answer is taken as
  // the expected one, which exempts the card from this check.
  for (const id of unclear) meant.set(id, heldOf(id))
  const held = ids.map((id) => `${id} ${heldOf(id)}`)
  expect(held, story).toEqual(ids.map((id) => `${id} ${meant.get(id)}`))
  host.relist()
  deck.binding.setSource(sourceOf())
  await vi.advanceTimersByTimeAsync(10_000)
  // The deck must also show what the host holds, once it has been given a fresh list.
  expect(
    ids.map((id) => `${id} ${deck.view().state.answers[id] ?? null}`),
    story,
  ).toEqual(held)
  deck.close()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(
    [...closed, deck].map((one) => one.view().refusals.size).filter(Boolean),
    `walk ${seed}: refusals left`,
  ).toEqual([])
  expect(vi.getTimerCount(), `walk ${seed}: timers left`).toBe(0)
}

test('whatever the network does, the host ends up with what the person did last', async () => {
  recordToasts()
  // The seed is named in a failure along with the steps and the host's calls, so one walk can be
  // run alone. The limit below is for all 1000 together.
  for (let seed = 1; seed <= 1000; seed++) await walk(seed)
}, 120_000)
