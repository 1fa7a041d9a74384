// Between a deck's views and its binding: shows each answer at once, writes one after the other, and keeps what the
// host did not take until it has it. It stands beside React, so that closing a deck loses no answer.
import { applyDeckOps, opKey, stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type {
  AnswerOp,
  DeckItem,
  DeckOp,
  DeckRules,
  DeckState,
  DeckStep,
} from '@quendal/design-system/deck-rules/records'
import { DECK_TEXTS, quotedCard } from '@quendal/design-system/deck-rules/texts'
import { errorSentenceOf } from '@quendal/kit/error-sentences'
import { globalSlot } from '@quendal/kit/global-slot'
import { createListeners } from '@quendal/kit/listeners'
import { toast } from '@quendal/kit/notify'
import { fieldOf } from '@quendal/kit/unknown-value'
import { noteUnsaved } from '@quendal/kit/unsaved-work'
import type { DeckBinding } from './binding'
import { keepRecord } from './keep-same'
import { errorOfResult, PartlySavedError } from './proposal-writes'
import { isNotGiven, type WriteResult } from './source'
import { isLater, runWithDeadline } from './write-limit'

const SLOW_MS = 8000
const OVERLAY_MS = 6000
const STEPS_KEPT = 100
const FALLBACK_SENTENCE = 'Something went wrong. Try again.'

interface PendingWrite {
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

export interface LateReceipt {
  readonly status: 'waiting' | 'done' | 'failed'
  readonly text: string | null
  readonly slow?: boolean
}

/** One change that the host did not take. It stays until the host has it, or the person decides anew. */
export interface Refusal {
  readonly op: DeckOp
  /** The card it belongs to. */
  readonly itemId: string | null
  readonly step: DeckStep
  /** The refused write was an undo of the step. */
  readonly isUndo: boolean
  readonly sentence: string
  readonly cause: unknown
  /** It tells what to do first, and trying again would not help. */
  readonly guidance: boolean
  readonly notGiven: boolean
  /** The person has read it, or the host has told it. */
  readonly dismissed: boolean
}

export interface DeckView {
  readonly items: readonly DeckItem[]
  readonly state: DeckState
  readonly rules: Pick<DeckRules, 'key' | 'more'>
  readonly status: 'loading' | 'ready' | 'error'
  readonly readError: unknown
  readonly readErrorDetails?: Readonly<Record<string, unknown>>
  /** How many writes have been slow. */
  readonly unsaved: number
  /** The cards whose answers have been slow to save. */
  readonly saving: ReadonlySet<string>
  readonly answering: boolean
  readonly canUndo: boolean
  readonly laterLine: readonly string[]
  /** The cards for later that have not been asked again. */
  readonly setAside: ReadonlySet<string>
  readonly lastFinal: boolean
  readonly receipt: string | null
  readonly notice: string | null
  readonly lateReceipts: ReadonlyMap<string, LateReceipt>
  readonly refusals: ReadonlyMap<string, Refusal>
  readonly browseAt: string | null
  readonly answerAgain: boolean
  readonly total: number | null
}

const isAnswer = (op: DeckOp): op is AnswerOp => op.kind === 'answer'

const withoutAnswer = (op: DeckOp): DeckOp => (isAnswer(op) ? { ...op, answer: null, detail: null } : op)

const cardsOf = (ops: readonly DeckOp[]): string[] => ops.filter(isAnswer).map(({ itemId }) => itemId)

const itemIdOf = (op: DeckOp): string | null => (op.kind === 'answer' || op.kind === 'parts' ? op.itemId : null)

const sentenceOf = (error: unknown): string =>
  errorSentenceOf(error instanceof PartlySavedError ? error.cause : error) ?? FALLBACK_SENTENCE

/** Whether the state already shows the change. */
export function opLanded(state: DeckState, op: DeckOp): boolean {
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

/** The step without the answers of these cards; nothing when none of it is left. */
function withoutCards(step: DeckStep, refused: readonly string[] | undefined): DeckStep | undefined {
  if (!refused) return undefined
  const isKept = (op: DeckOp) => !(isAnswer(op) && refused.includes(op.itemId))
  const ops = step.ops.filter(isKept)
  return ops.length > 0 ? { ...step, ops, inverse: step.inverse.filter(isKept) } : undefined
}

/** Closed decks that still write, or have notices of what failed. */
const closedDecks = globalSlot('quendal.design-system.closed-decks', () => new Set<DeckController>())

interface Sending {
  readonly step: DeckStep
  readonly isUndo: boolean
  /** What of the step the host did not take; without a list all of it. */
  onRefused(refused?: readonly string[]): void
}

export class DeckController {
  /** Two decks may have cards of the same id. */
  private readonly id = crypto.randomUUID()
  private history: readonly DeckStep[] = []
  private hasActed = false
  private pending: readonly PendingWrite[] = []
  private nextWriteId = 1
  private chain: Promise<unknown> = Promise.resolve()
  private chained = 0
  private latest: Promise<boolean> = Promise.resolve(true)
  private latestCards: readonly string[] = []
  private receipt: string | null = null
  private notice: string | null = null
  private readonly late = new Map<string, LateReceipt>()
  private readonly refused = new Map<string, Refusal>()
  private browseAt: string | null = null
  private lastFinal = false
  private laterLine: readonly string[] = []
  private readonly askedAgain = new Set<string>()
  /** For each step committed here, the line for later before it. */
  private readonly lineBefore = new WeakMap<DeckStep, readonly string[]>()
  private tick = performance.now()
  private slowTimer: ReturnType<typeof setTimeout> | undefined
  private dropTimer: ReturnType<typeof setTimeout> | undefined
  private undoTimer: ReturnType<typeof setTimeout> | undefined
  private readonly listeners = createListeners('[design-system] a reader of a deck threw')
  private snapshot: DeckView | undefined
  private leaveBinding: (() => void) | undefined
  private viewers = 0
  /** No deck draws it any more, so notices tell what fails. */
  private isClosed = false
  /** What a deck that was opened later has decided anew. */
  private readonly overtaken = new Set<string>()

  constructor(readonly binding: DeckBinding) {
    this.history = binding.history()
  }

  /** While a deck draws it. What fails after the last one has closed is told by a notice. */
  open(): () => void {
    this.viewers++
    this.isClosed = false
    closedDecks.delete(this)
    this.leaveBinding ??= this.binding.subscribe(() => this.refresh())
    this.refresh()
    return () => {
      this.viewers--
      // Not at once: React may close a deck only to open it again.
      setTimeout(() => {
        if (this.viewers > 0 || this.isClosed) return
        this.isClosed = true
        closedDecks.add(this)
        for (const refusal of this.refused.values()) this.tellRefusal(refusal)
        this.endWhenSaved()
      })
    }
  }

  /** A closed deck listens on until its writes have ended. */
  private endWhenSaved(): void {
    if (this.viewers > 0 || this.chained > 0) return
    this.leaveBinding?.()
    this.leaveBinding = undefined
    for (const timer of [this.slowTimer, this.dropTimer, this.undoTimer]) clearTimeout(timer)
    if (this.refused.size === 0) closedDecks.delete(this)
  }

  /**
   * A deck that was opened later writes this too. What is on its way goes first, so that the newer one stands in the
   * end, and what has failed or will fail is not offered any more.
   */
  private giveWayTo(op: DeckOp, text: string | undefined): Promise<void>[] {
    const key = opKey(op)
    const itemId = itemIdOf(op)
    // Another list may count its cards alike.
    if (itemId === null || this.itemOf(itemId)?.text !== text) return []
    const refusal = this.refused.get(key)
    if (refusal) {
      toast.dismiss(this.noticeId(refusal))
      this.forgetRefusal(refusal)
    }
    const running = this.pending.filter(
      ({ settledAt, ops }) => settledAt === null && ops.some((other) => opKey(other) === key),
    )
    if (running.length > 0) this.overtaken.add(key)
    return running.map(({ ended }) => ended)
  }

  subscribe = this.listeners.subscribe

  read = (): DeckView => {
    this.snapshot ??= this.compute()
    return this.snapshot
  }

  isWriting = (): boolean => this.chained > 0

  /** The outcome of the latest write. */
  whenSettled = (): Promise<boolean> => this.latest

  private refresh(): void {
    if (!this.hasActed) this.history = this.binding.history()
    this.dropLanded()
    const before = this.snapshot
    this.snapshot = this.compute()
    this.setTimers()
    noteUnsaved(this, this.pending.some(({ settledAt }) => settledAt === null) || this.refused.size > 0)
    if (this.snapshot !== before) this.listeners.tell()
  }

  private shownState(): DeckState {
    return this.pending.reduce(
      (state, { ops, putsOff }) => applyDeckOps(state, putsOff ? ops.map(withoutAnswer) : ops),
      this.binding.read().state,
    )
  }

  private compute(): DeckView {
    const bound = this.binding.read()
    const before = this.snapshot
    const slow = this.pending.filter(({ settledAt, sentAt }) => settledAt === null && this.tick - sentAt >= SLOW_MS)
    const given = (writes: readonly PendingWrite[]) =>
      writes.filter(({ transient }) => !transient).flatMap(({ ops }) => ops.filter(isAnswer).filter((op) => op.answer))
    const saving = new Set(given(slow).map(({ itemId }) => itemId))
    const setAside = new Set([...bound.heldLater, ...this.laterLine].filter((id) => !this.askedAgain.has(id)))
    return keepRecord(before, {
      items: this.inLine(bound.items),
      state: keepRecord(before?.state, this.shownState()),
      rules: bound.rules,
      status: bound.status,
      readError: bound.error,
      readErrorDetails: bound.errorDetails,
      unsaved: slow.length,
      saving: keepSet(before?.saving, saving),
      answering: given(this.pending.filter(({ settledAt }) => settledAt === null)).length > 0,
      canUndo: this.canUndoStep(this.history.at(-1)),
      laterLine: this.laterLine,
      setAside: keepSet(before?.setAside, setAside),
      lastFinal: this.lastFinal,
      receipt: this.receipt,
      notice: this.notice,
      lateReceipts: keepMap(before?.lateReceipts, this.late),
      refusals: keepMap(before?.refusals, this.refused),
      browseAt: this.browseAt,
      answerAgain: bound.answerAgain,
      total: bound.total ?? null,
    })
  }

  private lined: { items: readonly DeckItem[]; line: readonly string[]; inLine: readonly DeckItem[] } | undefined

  /** The cards for later stand last, in the order in which they were put off. */
  private inLine(items: readonly DeckItem[]): readonly DeckItem[] {
    const { laterLine: line } = this
    if (line.length === 0) return items
    if (this.lined?.items !== items || this.lined.line !== line) {
      const late = new Set(line)
      const byId = new Map(items.map((item) => [item.id, item]))
      const lateItems = line.map((id) => byId.get(id)).filter((item) => item !== undefined)
      this.lined = { items, line, inLine: [...items.filter(({ id }) => !late.has(id)), ...lateItems] }
    }
    return this.lined.inLine
  }

  private itemOf = (id: string): DeckItem | undefined => this.binding.read().items.find((item) => item.id === id)

  /** Settled writes go when the host lists them, and when their cards were dealt again. */
  private dropLanded(): void {
    const { state, dealtAgain } = this.binding.read()
    const now = performance.now()
    const kept = this.pending.filter(({ settledAt, ops, dealt }) => {
      if (settledAt === null) return true
      const wasDealtAgain = Object.entries(dealt).some(([id, times]) => (dealtAgain[id] ?? 0) > times)
      return !wasDealtAgain && now - settledAt < OVERLAY_MS && !ops.every((op) => opLanded(state, op))
    })
    if (kept.length < this.pending.length) this.pending = kept
  }

  private setTimers(): void {
    const now = performance.now()
    const at = (ms: number, timer: ReturnType<typeof setTimeout> | undefined, run: () => void) => {
      clearTimeout(timer)
      return Number.isFinite(ms) ? setTimeout(run, Math.max(0, ms)) : undefined
    }
    const settled = this.pending.flatMap(({ settledAt }) => settledAt ?? [])
    this.dropTimer = at(Math.min(...settled) + OVERLAY_MS - now, this.dropTimer, () => this.refresh())

    const slowAt = this.pending
      .filter(({ settledAt }) => settledAt === null)
      .map(({ sentAt }) => sentAt + SLOW_MS)
      .filter((slow) => slow > this.tick)
    this.slowTimer = at(Math.min(...slowAt) + 5 - now, this.slowTimer, () => {
      this.tick = performance.now()
      this.refresh()
    })

    const today = Date.now()
    const ends = this.viewers > 0 ? Object.values(this.binding.read().undoUntil ?? {}).filter((end) => end > today) : []
    this.undoTimer = at(Math.min(...ends) + 1 - today, this.undoTimer, () => this.refresh())
  }

  private canUndoStep(step: DeckStep | undefined): boolean {
    const { undoUntil } = this.binding.read()
    if (!step || !undoUntil) return step !== undefined
    return cardsOf(step.ops).every((id) => {
      const until = undoUntil[id]
      return until === undefined ? this.lineBefore.has(step) : Date.now() < until
    })
  }

  canTakeBack = (itemId: string): boolean => {
    const { undoUntil } = this.binding.read()
    const until = undoUntil?.[itemId]
    if (!undoUntil) return true
    if (until !== undefined) return Date.now() < until
    return this.history.some((step) => this.lineBefore.has(step) && cardsOf(step.ops).includes(itemId))
  }

  browse = (stepId: string | null): void => {
    this.browseAt = stepId
    this.refresh()
  }

  /** Every card that was put off is asked again, in its old place. */
  askLaterAgain = (): void => {
    for (const id of this.read().setAside) this.askedAgain.add(id)
    this.laterLine = []
    this.refresh()
  }

  dismissNotice = (): void => {
    this.notice = null
    this.refresh()
  }

  retryLate = (itemId: string): void => {
    this.late.delete(itemId)
    this.browse(`card:${itemId}`)
  }

  dismissLate = (itemId: string): void => {
    this.late.delete(itemId)
    this.refresh()
  }

  /** What the host did not take of this card; without a card, what belongs to none. */
  refusalOf = (itemId: string | null): Refusal | undefined => {
    for (const refusal of this.refused.values()) if (refusal.itemId === itemId) return refusal
    return undefined
  }

  dismissRefusal = (refusal: Refusal): void => {
    const key = opKey(refusal.op)
    if (this.refused.get(key) !== refusal) return
    this.refused.set(key, { ...refusal, dismissed: true })
    this.refresh()
  }

  retryRefusal = (told: Refusal): Promise<boolean> => {
    const refusal = this.refused.get(opKey(told.op))
    // The person has decided anew, or has tried again together with another card.
    if (!refusal) return this.latest
    if (refusal.isUndo) return this.undoStep(this.refusedPart(refusal.step) ?? refusal.step)
    this.refused.delete(opKey(refusal.op))
    const { from, final, transient, requeue } = refusal.step
    const step = stepOfOps(this.shownState(), [refusal.op], this.itemOf, from)
    return this.commit({ ...step, final, transient, requeue })
  }

  /** What the host still has of a step although it was to be undone, without what was decided anew since. */
  private refusedPart(step: DeckStep): DeckStep | undefined {
    const isRefused = (op: DeckOp) => {
      const refusal = this.refused.get(opKey(op))
      return refusal?.isUndo === true && refusal.step === step
    }
    if (step.inverse.every(isRefused)) return step
    const inverse = step.inverse.filter(isRefused)
    return inverse.length > 0 ? { ...step, ops: step.ops.filter(isRefused), inverse } : undefined
  }

  commit = (step: DeckStep): Promise<boolean> => {
    this.hasActed = true
    const cards = cardsOf(step.ops)
    const historyBefore = this.history
    const lineBefore = this.laterLine
    this.lineBefore.set(step, lineBefore)
    const others = lineBefore.filter((id) => !cards.includes(id))
    this.laterLine = step.requeue ? [...others, ...cards] : others.length < lineBefore.length ? others : lineBefore
    for (const id of cards) this.askedAgain.delete(id)
    this.lastFinal = Boolean(step.final)
    this.history = step.final ? [] : [...this.history, step]

    const outcome = this.send({
      step,
      isUndo: false,
      onRefused: (refused) => {
        const left = withoutCards(step, refused)
        if (left) this.lineBefore.set(left, lineBefore)
        if (!step.final) {
          this.history = this.history.flatMap((other) => (other === step ? (left ?? []) : other))
        } else if (!left) {
          this.history = [...historyBefore, ...this.history]
          this.lastFinal = false
        }
        if (step.requeue) {
          const back = new Set(refused ?? cards)
          this.laterLine = this.laterLine.filter((id) => !back.has(id))
        }
      },
    })
    this.saveHistory()
    this.refresh()
    return outcome
  }

  /** Takes the last step back, and answers it; null when nothing can be undone. */
  undo = (): DeckStep | null => {
    const step = this.history.at(-1)
    if (!step || !this.canUndoStep(step)) return null
    void this.undoStep(step)
    return step
  }

  private undoStep(step: DeckStep): Promise<boolean> {
    this.hasActed = true
    const isLast = this.history.at(-1) === step
    this.history = this.history.filter((other) => other !== step)
    this.lastFinal = false
    // Tried again later, an undo must not put back what has been put off since.
    const before = isLast ? this.lineBefore.get(step) : undefined
    const cards = cardsOf(step.ops)
    this.laterLine = before ?? (step.requeue ? this.laterLine.filter((id) => !cards.includes(id)) : this.laterLine)
    // Until the host has it too, the card would still count as put off.
    for (const id of cards) this.askedAgain.add(id)
    const outcome = this.send({
      step,
      isUndo: true,
      onRefused: () => {
        const left = this.refusedPart(step)
        if (!left) return
        this.lineBefore.set(left, this.laterLine)
        this.history = [...this.history, left]
        for (const [key, refusal] of this.refused) {
          if (refusal.isUndo && refusal.step === step) this.refused.set(key, { ...refusal, step: left })
        }
      },
    })
    this.saveHistory()
    this.refresh()
    return outcome
  }

  private saveHistory(): void {
    this.binding.saveHistory?.(this.history.slice(-STEPS_KEPT).map(withoutSecrets(this.itemOf)))
  }

  /** The one path on which a commit and an undo are written. */
  private send(sending: Sending): Promise<boolean> {
    const { step, isUndo } = sending
    const ops = isUndo ? step.inverse : step.ops
    const cards = cardsOf(ops)
    const { dealtAgain } = this.binding.read()
    const earlier = [...closedDecks].flatMap((deck) =>
      deck === this ? [] : ops.flatMap((op) => deck.giveWayTo(op, this.itemOf(itemIdOf(op) ?? '')?.text)),
    )
    const { promise: ended, resolve: end } = Promise.withResolvers<void>()
    const write: PendingWrite = {
      id: this.nextWriteId++,
      ops,
      sentAt: performance.now(),
      settledAt: null,
      ended,
      transient: Boolean(step.transient),
      putsOff: Boolean(step.requeue) && !isUndo,
      dealt: Object.fromEntries(cards.map((id) => [id, dealtAgain[id] ?? 0])),
    }
    this.pending = [...this.pending, write]
    this.receipt = null
    this.notice = null
    this.latestCards = cards
    for (const id of cards) this.late.delete(id)
    for (const op of ops) {
      this.refused.delete(opKey(op))
      this.overtaken.delete(opKey(op))
    }
    if (!write.transient) {
      try {
        this.binding.given?.(ops)
      } catch (error) {
        console.error('[swipe-deck] given() threw; the write goes on', error)
      }
    }

    this.chained++
    const outcome = this.chain
      .then((): unknown => earlier.length > 0 && Promise.all(earlier))
      .then(() => runWithDeadline((signal) => this.binding.apply(ops, { signal })))
      .then(
        (result) => {
          const failure = errorOfResult(result)
          return failure ? this.fail(write, sending, failure.error) : this.settle(write, sending, result)
        },
        (error: unknown) => this.fail(write, sending, error),
      )
      .finally(() => {
        end()
        this.chained--
        this.refresh()
        this.endWhenSaved()
      })
    this.chain = outcome
    this.latest = outcome
    return outcome
  }

  private replaceWrite(write: PendingWrite, next: PendingWrite | undefined): void {
    this.pending = this.pending.flatMap((other) => (other.id === write.id ? (next ?? []) : other))
  }

  private settle(write: PendingWrite, sending: Sending, result: WriteResult): boolean {
    if (isNotGiven(result)) {
      const cards = result.items ?? cardsOf(write.ops)
      const text = result.notGiven
      const isAll = cards.length === cardsOf(write.ops).length
      this.keepTaken(write, isAll ? undefined : cards)
      this.notice = text
      this.noteRefusals(write, sending, cards, { sentence: text, cause: undefined, guidance: false, notGiven: true })
      sending.onRefused(isAll ? undefined : cards)
      return true
    }
    if (typeof result === 'string' && result) this.receipt = result
    if (isLater(result)) this.awaitReceipt(write, sending, result.later)
    const keys = new Set(write.ops.map(opKey))
    this.pending = this.pending.flatMap((other) => {
      if (other.id === write.id) return write.transient ? [] : { ...write, settledAt: performance.now() }
      if (other.id > write.id || other.settledAt === null) return other
      const ops = other.ops.filter((op) => !keys.has(opKey(op)))
      return ops.length > 0 ? { ...other, ops } : []
    })
    return true
  }

  /** What the host has taken of a write stays shown. */
  private keepTaken(write: PendingWrite, refused: readonly string[] | undefined, unsaved?: readonly DeckOp[]): void {
    const ops = refused
      ? write.ops.filter((op) => !(isAnswer(op) && refused.includes(op.itemId)) && !unsaved?.includes(op))
      : []
    this.replaceWrite(write, ops.length > 0 ? { ...write, ops, settledAt: performance.now() } : undefined)
  }

  private fail(write: PendingWrite, sending: Sending, error: unknown): boolean {
    const given = fieldOf(error, 'refusedItems')
    const refused = Array.isArray(given) ? (given as string[]) : undefined
    const unsaved = error instanceof PartlySavedError ? error.unsaved : undefined
    this.keepTaken(write, refused, unsaved)
    this.noteRefusals(write, sending, refused, {
      sentence: sentenceOf(error),
      cause: error instanceof PartlySavedError ? error.cause : error,
      guidance: fieldOf(error, 'guidance') === true,
      notGiven: false,
      handled: fieldOf(error, 'handled') === true,
      unsaved,
    })
    for (const [op, sentence] of error instanceof PartlySavedError ? error.declined : []) {
      const why = { sentence, cause: undefined, guidance: false, notGiven: true }
      this.noteRefusals(write, sending, cardsOf([op]), why)
    }
    sending.onRefused(refused)
    return refused !== undefined
  }

  private noteRefusals(
    write: PendingWrite,
    { step, isUndo }: Sending,
    refused: readonly string[] | undefined,
    why: Pick<Refusal, 'sentence' | 'cause' | 'guidance' | 'notGiven'> & {
      handled?: boolean
      unsaved?: readonly DeckOp[]
    },
  ): void {
    const { sentence, cause, guidance, notGiven, handled = false, unsaved } = why
    // Whoever has changed or undone it since has decided anew, and must not get the old one back.
    const newer = new Set(this.pending.filter(({ id }) => id > write.id).flatMap(({ ops }) => ops.map(opKey)))
    for (const op of write.ops) {
      const isRefused = unsaved?.includes(op) || !refused || (isAnswer(op) && refused.includes(op.itemId))
      const key = opKey(op)
      if (!isRefused || newer.has(key) || this.overtaken.has(key)) continue
      const refusal: Refusal = {
        op,
        itemId: itemIdOf(op),
        step,
        isUndo,
        sentence,
        cause,
        guidance,
        notGiven,
        dismissed: handled,
      }
      this.refused.set(key, refusal)
      if (this.isClosed) this.tellRefusal(refusal)
    }
  }

  private awaitReceipt(write: PendingWrite, sending: Sending, later: Promise<unknown>): void {
    const cards = write.ops.filter((op) => isAnswer(op) && op.answer !== null).map(itemIdOf) as string[]
    const waiting: LateReceipt = { status: 'waiting', text: null }
    const slow: LateReceipt = { ...waiting, slow: true }
    const replace = (next: LateReceipt) => {
      for (const id of cards) {
        const now = this.late.get(id)
        if (now === waiting || now === slow) this.late.set(id, next)
      }
      this.refresh()
    }
    for (const id of cards) this.late.set(id, waiting)
    const timer = setTimeout(() => replace(slow), SLOW_MS)
    later.then(
      (message) => {
        clearTimeout(timer)
        const text = typeof message === 'string' && message ? message : null
        if (text && cards.some((id) => this.latestCards.includes(id))) this.receipt = text
        replace({ status: 'done', text })
      },
      (error: unknown) => {
        clearTimeout(timer)
        const sentence = sentenceOf(error)
        const settled = this.pending.find(({ id }) => id === write.id)
        if (settled) this.keepTaken(settled, cards)
        const guidance = fieldOf(error, 'guidance') === true
        this.noteRefusals(write, sending, cards, { sentence, cause: error, guidance, notGiven: false })
        sending.onRefused(cards)
        replace({ status: 'failed', text: sentence })
      },
    )
  }

  /** For a deck that is closed: names the card, and offers the answer again. */
  private tellRefusal(refusal: Refusal): void {
    if (refusal.dismissed && !refusal.notGiven) {
      this.forgetRefusal(refusal)
      return
    }
    const text = refusal.itemId === null ? undefined : this.itemOf(refusal.itemId)?.text
    toast.error(DECK_TEXTS.refusedCard, {
      id: this.noticeId(refusal),
      description: [text && quotedCard(text), refusal.sentence].filter(Boolean).join(': '),
      duration: Number.POSITIVE_INFINITY,
      action: refusal.guidance
        ? undefined
        : { label: DECK_TEXTS.tryAgain, onClick: () => void this.retryRefusal(refusal) },
      cancel: { label: DECK_TEXTS.dismiss, onClick: () => this.forgetRefusal(refusal) },
    })
  }

  private noticeId = ({ op }: Refusal): string => `deck-${this.id}-${opKey(op)}`

  private forgetRefusal({ op }: Refusal): void {
    this.refused.delete(opKey(op))
    this.refresh()
    this.endWhenSaved()
  }
}

const keepSet = (before: ReadonlySet<string> | undefined, next: ReadonlySet<string>): ReadonlySet<string> =>
  before && before.size === next.size && before.isSubsetOf(next) ? before : next

function keepMap<Value>(
  before: ReadonlyMap<string, Value> | undefined,
  next: ReadonlyMap<string, Value>,
): ReadonlyMap<string, Value> {
  const isSame = before?.size === next.size && [...next].every(([key, value]) => before.get(key) === value)
  return isSame && before ? before : new Map(next)
}

/** Words that were typed hidden are kept nowhere. */
const withoutSecrets =
  (itemOf: (id: string) => DeckItem | undefined) =>
  (step: DeckStep): DeckStep => {
    const strip = (op: DeckOp): DeckOp => {
      if (!isAnswer(op) || !op.detail?.words) return op
      const item = itemOf(op.itemId)
      const answers = item ? [...Object.values(item.answers), ...item.more] : []
      if (answers.find((answer) => answer?.id === op.answer)?.wordsKind !== 'secret') return op
      const { words: _, ...detail } = op.detail
      return { ...op, detail }
    }
    return { ...step, ops: step.ops.map(strip), inverse: step.inverse.map(strip) }
  }
