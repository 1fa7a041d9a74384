// Between a deck's views and its binding: shows each answer at once, writes one after the other, and keeps what the
// host did not take until it has it. It stands beside React, so that closing a deck loses no answer.
import { marksUndone } from '@quendal/design-system/deck-rules/marks'
import { opKey, stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type { DeckItem, DeckOp, DeckRules, DeckState, DeckStep } from '@quendal/design-system/deck-rules/records'
import { DECK_TEXTS, quotedCard } from '@quendal/design-system/deck-rules/texts'
import { globalSlot } from '@quendal/kit/global-slot'
import { createListeners } from '@quendal/kit/listeners'
import { toast } from '@quendal/kit/notify'
import { fieldOf } from '@quendal/kit/unknown-value'
import { noteUnsaved } from '@quendal/kit/unsaved-work'
import type { DeckBinding } from './binding'
import { keepMap, keepRecord, keepSet } from './keep-same'
import { type LateReceipt, LateReceipts } from './late-receipts'
import { LaterLine } from './later-line'
import { cardsOf, isAnswer, type PendingWrite, PendingWrites } from './pending-writes'
import { errorOfResult, PartlySavedError } from './proposal-writes'
import {
  causeOf,
  itemIdOf,
  notGivenReason,
  type Refusal,
  type RefusalReason,
  Refusals,
  reasonOf,
  refusedBy,
} from './refusals'
import { isNotGiven, type WriteResult } from './source'
import { isLater, runWithDeadline, WriteTimeoutError } from './write-limit'

const STEPS_KEPT = 100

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

const noResult = () => undefined

/** The step without the answers of these cards; nothing when none of it is left. */
function withoutCards(step: DeckStep, refused: readonly string[] | undefined): DeckStep | undefined {
  if (!refused) return undefined
  const isKept = (op: DeckOp) => !(isAnswer(op) && refused.includes(op.itemId))
  const ops = step.ops.filter(isKept)
  return ops.length > 0 ? { ...step, ops, inverse: step.inverse.filter(isKept) } : undefined
}

/** Closed decks that still write, that wait for what they have given up, or that have notices of what failed. */
const closedDecks = globalSlot('quendal.design-system.closed-decks', () => new Set<DeckController>())

interface Sending {
  readonly step: DeckStep
  readonly isUndo: boolean
  /** The ids that the host refused; all of the step when it names none. */
  onRefused(refused?: readonly string[]): void
}

export class DeckController {
  /** Two decks may have cards of the same id. */
  readonly #id = crypto.randomUUID()
  #history: readonly DeckStep[] = []
  #hasActed = false
  readonly #pending = new PendingWrites()
  /** What was given up and still runs, by what it changes. The host may take it yet. */
  readonly #hung = new Map<string, Promise<unknown>>()
  #chain: Promise<unknown> = Promise.resolve()
  #chained = 0
  #latest: Promise<boolean> = Promise.resolve(true)
  #latestCards: readonly string[] = []
  #receipt: string | null = null
  #notice: string | null = null
  readonly #lateReceipts = new LateReceipts(() => this.#refresh())
  readonly #refusals = new Refusals()
  /** The texts of the cards that were answered here, by their ids. */
  readonly #texts = new Map<string, string>()
  #browseAt: string | null = null
  #lastFinal = false
  readonly #laterLine = new LaterLine()
  #slowTimer: ReturnType<typeof setTimeout> | undefined
  #dropTimer: ReturnType<typeof setTimeout> | undefined
  #undoTimer: ReturnType<typeof setTimeout> | undefined
  readonly #listeners = createListeners('[design-system] a reader of a deck threw')
  #snapshot: DeckView | undefined
  #leaveBinding: (() => void) | undefined
  #viewers = 0
  /** No deck draws it any more, so notices tell what fails. */
  #isClosed = false

  constructor(readonly binding: DeckBinding) {
    this.#history = binding.history()
  }

  /** While a deck draws it. What fails after the last one has closed is told by a notice. */
  open(): () => void {
    this.#viewers++
    this.#isClosed = false
    closedDecks.delete(this)
    this.#leaveBinding ??= this.binding.subscribe(() => this.#refresh())
    this.#refresh()
    return () => {
      this.#viewers--
      // Not at once: React may close a deck only to open it again.
      setTimeout(() => {
        if (this.#viewers > 0 || this.#isClosed) return
        this.#isClosed = true
        closedDecks.add(this)
        for (const refusal of this.#refusals.all.values()) this.#tellRefusal(refusal)
        this.#endWhenSaved()
      })
    }
  }

  /** A closed deck listens on until its writes have ended. */
  #endWhenSaved(): void {
    if (this.#viewers > 0 || this.#chained > 0) return
    this.#leaveBinding?.()
    this.#leaveBinding = undefined
    for (const timer of [this.#slowTimer, this.#dropTimer, this.#undoTimer]) clearTimeout(timer)
    if (this.#refusals.all.size === 0 && this.#hung.size === 0) closedDecks.delete(this)
  }

  #noteHung(ops: readonly DeckOp[], ended: Promise<unknown>): void {
    for (const key of ops.map(opKey)) {
      const forget = () => {
        if (this.#hung.get(key) === ended) this.#hung.delete(key)
        this.#endWhenSaved()
      }
      this.#hung.set(key, ended)
      ended.then(forget, forget)
    }
  }

  /** Ends when nothing that was sent of it can reach the host any more, and fails when that takes too long. */
  async #allSent(key: string): Promise<void> {
    await Promise.all(this.#pending.endsOf(key))
    const hung = this.#hung.get(key)
    if (hung) await runWithDeadline(() => hung.then(noResult, noResult))
  }

  /**
   * A deck that was opened later writes this too. What is on its way goes first, so that the newer one stands in the
   * end, and what has failed or will fail is not offered any more.
   */
  #giveWayTo(op: DeckOp, text: string | undefined): Promise<void> | undefined {
    const itemId = itemIdOf(op)
    // In another list the same id may belong to another card.
    if (itemId === null || this.#itemOf(itemId)?.text !== text) return undefined
    const refusal = this.#refusals.ofOp(op)
    if (refusal) {
      toast.dismiss(this.#noticeId(refusal))
      this.#forgetRefusal(refusal)
    }
    const key = opKey(op)
    const isWriting = this.#pending.endsOf(key).length > 0
    if (isWriting) this.#refusals.overtake(op)
    return isWriting || this.#hung.has(key) ? this.#allSent(key) : undefined
  }

  subscribe = this.#listeners.subscribe

  read = (): DeckView => {
    this.#snapshot ??= this.#compute()
    return this.#snapshot
  }

  isWriting = (): boolean => this.#chained > 0

  /** The outcome of the latest write. */
  whenSettled = (): Promise<boolean> => this.#latest

  #refresh(): void {
    if (!this.#hasActed) this.#history = this.binding.history()
    this.#pending.dropLanded(this.binding.read())
    const before = this.#snapshot
    this.#snapshot = this.#compute()
    this.#setTimers()
    noteUnsaved(this, this.#pending.isSaving() || this.#refusals.all.size > 0)
    if (this.#snapshot !== before) this.#listeners.tell()
  }

  #shownState = (): DeckState => this.#pending.shownOver(this.binding.read().state)

  #compute(): DeckView {
    const bound = this.binding.read()
    const before = this.#snapshot
    const slow = this.#pending.slow()
    return keepRecord(before, {
      items: this.#laterLine.arrange(bound.items),
      state: keepRecord(before?.state, this.#shownState()),
      rules: bound.rules,
      status: bound.status,
      readError: bound.error,
      readErrorDetails: bound.errorDetails,
      unsaved: slow.count,
      saving: keepSet(before?.saving, slow.cards),
      answering: this.#pending.isAnswering(),
      canUndo: this.#canUndoStep(this.#history.at(-1)),
      laterLine: this.#laterLine.ids,
      setAside: keepSet(before?.setAside, this.#laterLine.setAside(bound.heldLater)),
      lastFinal: this.#lastFinal,
      receipt: this.#receipt,
      notice: this.#notice,
      lateReceipts: keepMap(before?.lateReceipts, this.#lateReceipts.all),
      refusals: keepMap(before?.refusals, this.#refusals.all),
      browseAt: this.#browseAt,
      answerAgain: bound.answerAgain,
      total: bound.total ?? null,
    })
  }

  #itemOf = (id: string): DeckItem | undefined => this.binding.read().items.find((item) => item.id === id)

  /** Also of a card that has left the list, as when somebody else has answered it meanwhile. */
  textOf = (id: string): string | undefined => this.#itemOf(id)?.text ?? this.#texts.get(id)

  #setTimers(): void {
    const now = performance.now()
    const at = (ms: number, timer: ReturnType<typeof setTimeout> | undefined, run: () => void) => {
      clearTimeout(timer)
      return Number.isFinite(ms) ? setTimeout(run, Math.max(0, ms)) : undefined
    }
    this.#dropTimer = at(this.#pending.nextDropAt() - now, this.#dropTimer, () => this.#refresh())
    this.#slowTimer = at(this.#pending.nextSlowAt() + 5 - now, this.#slowTimer, () => {
      this.#pending.noteSlow()
      this.#refresh()
    })

    const today = Date.now()
    const ends =
      this.#viewers > 0 ? Object.values(this.binding.read().undoUntil ?? {}).filter((end) => end > today) : []
    this.#undoTimer = at(Math.min(...ends) + 1 - today, this.#undoTimer, () => this.#refresh())
  }

  #canUndoStep(step: DeckStep | undefined): boolean {
    const { undoUntil } = this.binding.read()
    if (!step || !undoUntil) return step !== undefined
    return cardsOf(step.ops).every((id) => {
      const until = undoUntil[id]
      return until === undefined ? this.#laterLine.knows(step) : Date.now() < until
    })
  }

  canTakeBack = (itemId: string): boolean => {
    const { undoUntil } = this.binding.read()
    const until = undoUntil?.[itemId]
    if (!undoUntil) return true
    if (until !== undefined) return Date.now() < until
    return this.#history.some((step) => this.#laterLine.knows(step) && cardsOf(step.ops).includes(itemId))
  }

  browse = (stepId: string | null): void => {
    this.#browseAt = stepId
    this.#refresh()
  }

  /** Every card that was put off is asked again, in its old place. */
  askLaterAgain = (): void => {
    this.#laterLine.askAgain(this.read().setAside)
    this.#refresh()
  }

  dismissNotice = (): void => {
    this.#notice = null
    this.#refresh()
  }

  retryLate = (itemId: string): void => {
    this.#lateReceipts.forget(itemId)
    this.browse(`card:${itemId}`)
  }

  dismissLate = (itemId: string): void => {
    this.#lateReceipts.forget(itemId)
    this.#refresh()
  }

  /** What the host did not take of this card; without a card, what belongs to none. */
  refusalOf = this.#refusals.ofCard

  dismissRefusal = (refusal: Refusal): void => {
    if (this.#refusals.dismiss(refusal)) this.#refresh()
  }

  retryRefusal = (told: Refusal): Promise<boolean> => {
    const refusal = this.#refusals.ofOp(told.op)
    // The person has decided anew, or has tried again together with another card.
    if (!refusal) return this.#latest
    if (refusal.isUndo) return this.#undoStep(this.#refusals.undonePart(refusal.step) ?? refusal.step)
    this.#refusals.forget(refusal.op)
    const { from, final, transient, requeue } = refusal.step
    const step = stepOfOps(this.#shownState(), [refusal.op], this.#itemOf, from)
    return this.commit({ ...step, final, transient, requeue })
  }

  commit = (step: DeckStep): Promise<boolean> => {
    this.#hasActed = true
    const historyBefore = this.#history
    this.#laterLine.commit(step)
    this.#lastFinal = Boolean(step.final)
    this.#history = step.final ? [] : [...this.#history, step]

    const outcome = this.#send({
      step,
      isUndo: false,
      onRefused: (refused) => {
        const left = withoutCards(step, refused)
        this.#laterLine.refuse(step, refused ?? cardsOf(step.ops), left)
        if (!step.final) {
          this.#history = this.#history.flatMap((other) => (other === step ? (left ?? []) : other))
        } else if (!left) {
          this.#history = [...historyBefore, ...this.#history]
          this.#lastFinal = false
        }
      },
    })
    this.#saveHistory()
    this.#refresh()
    return outcome
  }

  /** Takes the last step back, and answers it; null when nothing can be undone. */
  undo = (): DeckStep | null => {
    const last = this.#history.at(-1)
    if (!last || !this.#canUndoStep(last)) return null
    const step = this.#besideOthersMarks(last)
    void this.#undoStep(step)
    return step
  }

  /** The marks of a card are written as one list, in which others may have marked something since. */
  #besideOthersMarks(step: DeckStep): DeckStep {
    const made = step.ops.find((op) => op.kind === 'parts')
    const now = made && this.#shownState().parts[made.itemId]
    if (!now) return step
    const inverse = step.inverse.map((op) =>
      op.kind === 'parts' ? { ...op, parts: marksUndone(now, op.parts, made.parts) } : op,
    )
    const next = { ...step, inverse }
    this.#laterLine.keep(next)
    this.#history = this.#history.with(-1, next)
    return next
  }

  #undoStep(step: DeckStep): Promise<boolean> {
    this.#hasActed = true
    const isLast = this.#history.at(-1) === step
    this.#history = this.#history.filter((other) => other !== step)
    this.#lastFinal = false
    this.#laterLine.undo(step, isLast)
    const outcome = this.#send({
      step,
      isUndo: true,
      onRefused: () => {
        const left = this.#refusals.undonePart(step)
        if (!left) return
        this.#laterLine.keep(left)
        this.#history = [...this.#history, left]
        this.#refusals.narrowUndo(step, left)
      },
    })
    this.#saveHistory()
    this.#refresh()
    return outcome
  }

  #saveHistory(): void {
    this.binding.saveHistory?.(this.#history.slice(-STEPS_KEPT).map(withoutSecrets(this.#itemOf)))
  }

  /** The one path on which a commit and an undo are written. */
  #send(sending: Sending): Promise<boolean> {
    const { step, isUndo } = sending
    const ops = isUndo ? step.inverse : step.ops
    const cards = cardsOf(ops)
    const others = [...closedDecks].filter((deck) => deck !== this)
    const waits = ops.flatMap((op) => others.map((deck) => deck.#giveWayTo(op, this.#itemOf(itemIdOf(op) ?? '')?.text)))
    const earlier = waits.some(Boolean) ? Promise.all(waits) : undefined
    // It may fail before its turn comes, which then tells it.
    earlier?.catch(() => undefined)
    const { promise: ended, resolve: end } = Promise.withResolvers<void>()
    const write = this.#pending.add(step, isUndo, this.binding.read().dealtAgain, ended)
    this.#receipt = null
    this.#notice = null
    this.#latestCards = cards
    for (const id of cards) {
      this.#lateReceipts.forget(id)
      const text = this.textOf(id)
      if (text) this.#texts.set(id, text)
    }
    this.#refusals.decideAnew(ops)
    if (!write.transient) {
      try {
        this.binding.given?.(ops)
      } catch (error) {
        console.error('[swipe-deck] given() threw; the write goes on', error)
      }
    }

    this.#chained++
    const outcome = this.#chain
      .then((): unknown => earlier)
      .then(() => runWithDeadline((signal) => this.binding.apply(ops, { signal })))
      .then(
        (result) => {
          const failure = errorOfResult(result)
          return failure ? this.#fail(write, sending, failure.error) : this.#settle(write, sending, result)
        },
        (error: unknown) => this.#fail(write, sending, error),
      )
      .finally(() => {
        end()
        this.#chained--
        this.#refresh()
        this.#endWhenSaved()
      })
    this.#chain = outcome
    this.#latest = outcome
    return outcome
  }

  #settle(write: PendingWrite, sending: Sending, result: WriteResult): boolean {
    if (isNotGiven(result)) {
      const cards = result.items ?? cardsOf(write.ops)
      const text = result.notGiven
      const isAll = cards.length === cardsOf(write.ops).length
      const refused = isAll ? undefined : cards
      this.#pending.keepTaken(write, refused)
      this.#notice = text
      this.#noteRefusals(write, sending, refusedBy(cards), notGivenReason(text))
      sending.onRefused(refused)
      return true
    }
    if (typeof result === 'string' && result) this.#receipt = result
    if (isLater(result)) this.#awaitReceipt(write, sending, result.later)
    this.#pending.settle(write)
    return true
  }

  #fail(write: PendingWrite, sending: Sending, error: unknown): boolean {
    const cause = causeOf(error)
    if (cause instanceof WriteTimeoutError) this.#noteHung(write.ops, cause.stillRunning)
    const given = fieldOf(error, 'refusedItems')
    const refused = Array.isArray(given) ? (given as string[]) : undefined
    const unsaved = error instanceof PartlySavedError ? error.unsaved : undefined
    this.#pending.keepTaken(write, refused, unsaved)
    this.#noteRefusals(write, sending, refusedBy(refused, unsaved), reasonOf(error))
    for (const [declined, sentence] of error instanceof PartlySavedError ? error.declined : []) {
      this.#noteRefusals(write, sending, refusedBy(cardsOf([declined])), notGivenReason(sentence))
    }
    sending.onRefused(refused)
    return refused !== undefined
  }

  #noteRefusals(
    write: PendingWrite,
    { step, isUndo }: Sending,
    isRefused: (op: DeckOp) => boolean,
    why: RefusalReason,
  ): void {
    const refusedWrite = { ops: write.ops, step, isUndo, newer: this.#pending.keysAfter(write) }
    const noted = this.#refusals.note(refusedWrite, isRefused, why)
    if (this.#isClosed) for (const refusal of noted) this.#tellRefusal(refusal)
  }

  #awaitReceipt(write: PendingWrite, sending: Sending, later: Promise<unknown>): void {
    const cards = write.ops.filter((op) => isAnswer(op) && op.answer !== null).map(itemIdOf) as string[]
    this.#lateReceipts.follow(cards, later, {
      done: (text) => {
        if (text && cards.some((id) => this.#latestCards.includes(id))) this.#receipt = text
      },
      failed: (error) => {
        this.#pending.keepTaken(write, cards)
        this.#noteRefusals(write, sending, refusedBy(cards), { ...reasonOf(error), dismissed: false })
        sending.onRefused(cards)
      },
    })
  }

  /** For a deck that is closed: names the card, and offers the answer again. */
  #tellRefusal(refusal: Refusal): void {
    if (refusal.dismissed && !refusal.notGiven) {
      this.#forgetRefusal(refusal)
      return
    }
    const text = refusal.itemId === null ? undefined : this.textOf(refusal.itemId)
    toast.error(DECK_TEXTS.refusedCard, {
      id: this.#noticeId(refusal),
      description: [text && quotedCard(text), refusal.sentence].filter(Boolean).join(': '),
      duration: Number.POSITIVE_INFINITY,
      action: refusal.guidance
        ? undefined
        : { label: DECK_TEXTS.tryAgain, onClick: () => void this.retryRefusal(refusal) },
      cancel: { label: DECK_TEXTS.dismiss, onClick: () => this.#forgetRefusal(refusal) },
    })
  }

  #noticeId = ({ op }: Refusal): string => `deck-${this.#id}-${opKey(op)}`

  #forgetRefusal({ op }: Refusal): void {
    this.#refusals.forget(op)
    this.#refresh()
    this.#endWhenSaved()
  }
}

/** Words that were typed into a hidden field are stored nowhere. */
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
