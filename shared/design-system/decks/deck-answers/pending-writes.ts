// What was sent to the host and isn't listed by it yet. It all shows as if it were.
import { applyDeckOps, opKey } from '@quendal/design-system/deck-rules/operations'
import type { AnswerOp, DeckOp, DeckState, DeckStep } from '@quendal/design-system/deck-rules/records'

export const SLOW_MS = 8000
const OVERLAY_MS = 6000

export interface PendingWrite {
  readonly id: number
  readonly ops: readonly DeckOp[]
  readonly sentAt: number
  readonly settledAt: number | null
  /** Resolves when the host has answered, or was given up. */
  readonly ended: Promise<void>
  readonly transient: boolean
  /** It puts its cards off, which so stay unanswered. */
  readonly putsOff: boolean
  /** How often its cards had been dealt again when it was sent. */
  readonly dealt: Readonly<Record<string, number>>
}

type DealtAgain = Readonly<Record<string, number>>

export const isAnswer = (op: DeckOp): op is AnswerOp => op.kind === 'answer'

export const cardsOf = (ops: readonly DeckOp[]): string[] => ops.filter(isAnswer).map(({ itemId }) => itemId)

const withoutAnswer = (op: DeckOp): DeckOp => (isAnswer(op) ? { ...op, answer: null, detail: null } : op)

/** The answers that these writes give, without those that pass at once. */
const givenBy = (writes: readonly PendingWrite[]): AnswerOp[] =>
  writes.filter(({ transient }) => !transient).flatMap(({ ops }) => ops.filter(isAnswer).filter((op) => op.answer))

/** Whether the state already shows the change. */
function opLanded(state: DeckState, op: DeckOp): boolean {
  switch (op.kind) {
    case 'answer':
      return (state.answers[op.itemId] ?? null) === op.answer
    case 'pick':
      return (state.picks[op.group] ?? null) === op.itemId
    case 'parts':
      return JSON.stringify(state.parts[op.itemId] ?? null) === JSON.stringify(op.parts)
    case 'category': {
      const category = state.categories[op.name]
      return op.remove ? category === undefined : (category?.answer ?? null) === op.answer
    }
    default:
      return true
  }
}

export class PendingWrites {
  #writes: readonly PendingWrite[] = []
  #nextId = 1
  #slowNotedAt = performance.now()

  add(step: DeckStep, isUndo: boolean, dealtAgain: DealtAgain, ended: Promise<void>): PendingWrite {
    const ops = isUndo ? step.inverse : step.ops
    const write: PendingWrite = {
      id: this.#nextId++,
      ops,
      sentAt: performance.now(),
      settledAt: null,
      ended,
      transient: Boolean(step.transient),
      putsOff: Boolean(step.requeue) && !isUndo,
      dealt: Object.fromEntries(cardsOf(ops).map((id) => [id, dealtAgain[id] ?? 0])),
    }
    this.#writes = [...this.#writes, write]
    return write
  }

  /** Those that the host hasn't answered. */
  #unanswered = (): PendingWrite[] => this.#writes.filter(({ settledAt }) => settledAt === null)

  isSaving = (): boolean => this.#unanswered().length > 0

  isAnswering = (): boolean => givenBy(this.#unanswered()).length > 0

  /** The writes that take long, and the cards whose answers they give. */
  slow(): { readonly count: number; readonly cards: ReadonlySet<string> } {
    const slow = this.#unanswered().filter(({ sentAt }) => this.#slowNotedAt - sentAt >= SLOW_MS)
    return { count: slow.length, cards: new Set(givenBy(slow).map(({ itemId }) => itemId)) }
  }

  noteSlow(): void {
    this.#slowNotedAt = performance.now()
  }

  /** When the next one counts as slow; never without one. */
  nextSlowAt(): number {
    const times = this.#unanswered().map(({ sentAt }) => sentAt + SLOW_MS)
    return Math.min(...times.filter((slowAt) => slowAt > this.#slowNotedAt))
  }

  /** When the next settled one is dropped, whether the host lists it or not. */
  nextDropAt = (): number => Math.min(...this.#writes.flatMap(({ settledAt }) => settledAt ?? [])) + OVERLAY_MS

  shownOver = (state: DeckState): DeckState =>
    this.#writes.reduce(
      (before, { ops, putsOff }) => applyDeckOps(before, putsOff ? ops.map(withoutAnswer) : ops),
      state,
    )

  /** Settled writes go when the host lists them, and when their cards were dealt again. */
  dropLanded({ state, dealtAgain }: { readonly state: DeckState; readonly dealtAgain: DealtAgain }): void {
    const now = performance.now()
    const kept = this.#writes.filter(({ settledAt, ops, dealt }) => {
      if (settledAt === null) return true
      const wasDealtAgain = Object.entries(dealt).some(([id, times]) => (dealtAgain[id] ?? 0) > times)
      return !wasDealtAgain && now - settledAt < OVERLAY_MS && !ops.every((op) => opLanded(state, op))
    })
    if (kept.length < this.#writes.length) this.#writes = kept
  }

  /** The host has taken it. Older writes of the same things are over. */
  settle(write: PendingWrite): void {
    const keys = new Set(write.ops.map(opKey))
    this.#writes = this.#writes.flatMap((other) => {
      if (other.id === write.id) return write.transient ? [] : { ...write, settledAt: performance.now() }
      if (other.id > write.id || other.settledAt === null) return other
      const ops = other.ops.filter((op) => !keys.has(opKey(op)))
      return ops.length > 0 ? { ...other, ops } : []
    })
  }

  /** What the host has taken of a write stays shown. Without a list of refused cards it has taken nothing. */
  keepTaken({ id }: PendingWrite, refused: readonly string[] | undefined, unsaved?: readonly DeckOp[]): void {
    this.#writes = this.#writes.flatMap((write) => {
      if (write.id !== id) return write
      const isTaken = (op: DeckOp) => !(isAnswer(op) && refused?.includes(op.itemId)) && !unsaved?.includes(op)
      const ops = refused ? write.ops.filter(isTaken) : []
      return ops.length > 0 ? { ...write, ops, settledAt: performance.now() } : []
    })
  }

  /** What was changed or undone again since that write. */
  keysAfter = ({ id }: PendingWrite): ReadonlySet<string> =>
    new Set(this.#writes.filter((write) => write.id > id).flatMap(({ ops }) => ops.map(opKey)))

  /** Each ends with a running write that changes the same thing. */
  endsOf = (key: string): Promise<void>[] =>
    this.#unanswered()
      .filter(({ ops }) => ops.some((op) => opKey(op) === key))
      .map(({ ended }) => ended)
}
