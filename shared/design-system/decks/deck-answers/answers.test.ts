import type { AnswerDetail, Choice, DeckOp, Proposal } from '@quendal/design-system/deck-rules/records'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DeckController } from './deck-controller'
import { ProposalBinding } from './proposal-binding'
import type { ProposalSource } from './source'
import { type Fate, PretendHost } from './testing/pretend-host'
import { WriteTimeoutError } from './write-limit'

beforeEach(() => {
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

const give = ({ controller }: Deck, itemId: string, answer: string, detail?: AnswerDetail) =>
  controller.commit({
    ops: [giving(itemId, answer, detail)],
    inverse: [giving(itemId, controller.read().state.answers[itemId] ?? null)],
    from: null,
    requeue: answer === 'later',
  })

const settled = () => vi.advanceTimersByTimeAsync(0)

test('answers show at once and are written one after the other', async () => {
  const host = new PretendHost({ proposals: cards(3), answers: YES_NO, fate: () => 'slow' })
  const deck = deckOf(host.source())
  for (const id of ['c1', 'c2', 'c3']) void give(deck, id, 'yes')
  expect(deck.view().state.answers).toEqual({ c1: 'yes', c2: 'yes', c3: 'yes' })
  await settled()
  expect(host.calls).toHaveLength(1)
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
  await vi.advanceTimersByTimeAsync(50 * 1500)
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

test('a failure of what was undone or changed since is neither shown nor tried again', async () => {
  const fates: Fate[] = ['slow', 'taken']
  const host = new PretendHost({ proposals: cards(1), answers: YES_NO, fate: () => fates.shift() ?? 'taken' })
  const source = host.source()
  const deck = deckOf({
    ...source,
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
      Reflect.set(signal, Symbol.for('orvek.deckWrite.waitingOn'), 'the lock')
      if (calls.length === 1) await first.promise
    },
  })
  const outcome = give(deck, 'c1', 'yes')
  await vi.advanceTimersByTimeAsync(8005)
  expect([deck.view().unsaved, [...deck.view().saving]]).toEqual([1, ['c1']])
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await outcome).toBe(false)
  const { cause, sentence } = deck.controller.refusalOf('c1') ?? {}
  expect(cause).toBeInstanceOf(WriteTimeoutError)
  expect((cause as WriteTimeoutError).details).toEqual({ waited_ms: 30_000, waiting_on: 'the lock' })
  expect(sentence).toBeTruthy()
  const second = give(deck, 'c1', 'no')
  await vi.advanceTimersByTimeAsync(5000)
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
  expect(vi.getTimerCount()).toBe(0)
})

test('what a closed deck still writes never comes after, nor is offered over, the answer of a newer deck', async () => {
  const toasts = recordToasts()
  const fates: Fate[] = ['refused', 'slow', 'slow']
  const host = new PretendHost({ proposals: cards(3), answers: YES_NO, fate: () => fates.shift() ?? 'taken' })
  const closed = deckOf(host.source())
  for (const id of ['c1', 'c2', 'c3']) void give(closed, id, 'yes')
  await settled()
  closed.close()
  await settled()
  const notice = (toasts[0]?.[2] as { id: string } | undefined)?.id

  const deck = deckOf(host.source())
  for (const id of ['c1', 'c2']) void give(deck, id, 'no')
  await vi.advanceTimersByTimeAsync(4000)
  expect([...host.held].map(([id, { answer }]) => `${id} ${answer}`).toSorted()).toEqual(['c1 no', 'c2 no', 'c3 yes'])
  expect(toasts.slice(1)).toEqual([['dismiss', notice]])
})

test('undo takes back, and a later card comes last', async () => {
  const host = new PretendHost({ proposals: cards(3), answers: YES_NO })
  const deck = deckOf(host.source())
  await give(deck, 'c1', 'yes')
  await give(deck, 'c2', 'later')
  expect(deck.view().items.map(({ id }) => id)).toEqual(['c1', 'c3', 'c2'])
  expect([...deck.view().setAside]).toEqual(['c2'])
  deck.controller.undo()
  expect([...deck.view().setAside]).toEqual([])
  await settled()
  expect(deck.view().items.map(({ id }) => id)).toEqual(['c1', 'c2', 'c3'])
  deck.controller.undo()
  await settled()
  expect([deck.view().state.answers, host.held.size, deck.controller.undo()]).toEqual([{}, 0, null])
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
  expect([deck.view().canUndo, deck.view().lastFinal]).toEqual([false, true])
  await final
  expect([deck.view().canUndo, deck.view().lastFinal]).toEqual([true, false])
})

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
  deck.binding.setSource(host.source())
  await vi.advanceTimersByTimeAsync(7000)
  expect(deck.view().state).toMatchObject({ answers: { c1: 'yes' }, details: { c1: { degree: 4 } } })
})

test('an unchanged source gives the same objects', async () => {
  const source = new PretendHost({ proposals: cards(3), answers: YES_NO }).source()
  const { binding } = deckOf(source)
  const before = binding.read()
  binding.setSource({ ...source })
  expect(binding.read()).toBe(before)
})

test('a card of a new version is dealt again while the host does not list its answer', async () => {
  const proposals = cards(2).map((card) => ({ ...card, version: 1 }))
  const source = new PretendHost({ proposals, answers: YES_NO, fate: () => 'forgotten' }).source()
  const deck = deckOf(source)
  await give(deck, 'c1', 'yes')
  deck.binding.setSource({ ...source, proposals: proposals.map((card) => ({ ...card, version: 2 })) })
  expect([deck.view().state.answers, deck.binding.read().dealtAgain]).toEqual([{}, { c1: 1 }])
  expect(deck.view().items.map(({ id }) => id)).toEqual(['c2', 'c1'])
})

test('more cards are asked for in time; the end is the total, and a card that never comes is an error', async () => {
  const load = vi.fn()
  const source = new PretendHost({ proposals: cards(4), answers: YES_NO }).source({ more: { load, total: 5 } })
  const deck = deckOf(source)
  expect(load).not.toHaveBeenCalled()
  await give(deck, 'c1', 'yes')
  expect(load).toHaveBeenCalledOnce()
  for (const id of ['c2', 'c3', 'c4']) await give(deck, id, 'yes')
  expect(deck.view().status).toBe('loading')
  await vi.advanceTimersByTimeAsync(30_000)
  expect([deck.view().status, deck.view().readError]).toEqual(['error', new Error('The next card did not come.')])
  deck.binding.setSource({ ...source, proposals: cards(5) })
  expect(deck.view().status).toBe('ready')
  await give(deck, 'c5', 'yes')
  expect(deck.view().status).toBe('ready')
})

test('a receipt that comes late is told, and one that fails too', async () => {
  const receipt = Promise.withResolvers<string>()
  const source = new PretendHost({ proposals: cards(2), answers: YES_NO }).source()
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
    return Math.floor((state / 2_147_483_648) * below)
  }
}

/** Answers, undoes, tries again and closes at random over a host that fails in every way. */
async function walk(seed: number): Promise<void> {
  const random = seeded(seed)
  const fates: readonly Fate[] = ['taken', 'taken', 'slow', 'lost', 'dropped', 'silent', 'refused', 'forgotten']
  let isHealed = false
  const host: PretendHost = new PretendHost({
    proposals: cards(4),
    answers: YES_NO,
    fate: () => (isHealed ? 'taken' : (fates[random(fates.length)] ?? 'taken')),
    landsAfterMs: 25_000 + random(20_000),
    onChange: () => random(2) === 0 && deck?.binding.setSource(host.source()),
  })
  let deck: Deck | undefined = deckOf(host.source())
  const closed: Deck[] = []
  const retryAll = async ({ controller }: Deck) => {
    for (const refusal of controller.read().refusals.values()) await controller.retryRefusal(refusal)
  }
  for (let step = 0; step < 25; step++) {
    const id = `c${random(4) + 1}`
    const done = random(20)
    if (done < 10) void give(deck, id, random(2) === 0 ? 'yes' : 'no')
    else if (done < 14) deck.controller.undo()
    else if (done < 16) {
      const refusal = deck.controller.refusalOf(id)
      if (refusal) void deck.controller.retryRefusal(refusal)
    } else if (done < 19) await vi.advanceTimersByTimeAsync(random(40_000))
    else {
      deck.close()
      closed.push(deck)
      await vi.advanceTimersByTimeAsync(random(2) * 2_000_000)
      host.relist()
      deck = deckOf(host.source())
    }
  }
  await vi.advanceTimersByTimeAsync(2_000_000)
  isHealed = true
  host.relist()
  deck.binding.setSource(host.source())
  await vi.advanceTimersByTimeAsync(10_000)

  const { controller, view } = deck
  const apart = () =>
    cards(4).filter(({ id }) => view().state.answers[id] !== host.held.get(id)?.answer && !controller.refusalOf(id))
  expect(apart(), `walk ${seed}: neither saved nor shown as unsaved`).toEqual([])
  await retryAll(deck)
  await vi.advanceTimersByTimeAsync(10_000)
  expect([apart(), view().refusals.size], `walk ${seed}: after trying again`).toEqual([[], 0])

  deck.close()
  deck = undefined
  for (const earlier of closed) await retryAll(earlier)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(closed.map((earlier) => earlier.view().refusals.size).filter(Boolean), `walk ${seed}: closed decks`).toEqual(
    [],
  )
  expect(vi.getTimerCount(), `walk ${seed}: timers left`).toBe(0)
}

test('whatever the network does, host and person end up agreeing', async () => {
  recordToasts()
  for (let seed = 1; seed <= 200; seed++) await walk(seed)
})
