// Turns a host's source into what a deck draws, and lays the person's answers over the host's until the host lists
// them too. It stands beside React: React may draw twice, or throw a drawing away.
import { findAnswer } from '@quendal/design-system/deck-rules/answers'
import { applyFinality, type Finality, spreadChoices, toDeckItem } from '@quendal/design-system/deck-rules/choices'
import { readShowIfs } from '@quendal/design-system/deck-rules/conditions'
import { warnOfDeck } from '@quendal/design-system/deck-rules/deck-warnings'
import type {
  AnswerDetail,
  Choice,
  DeckCategory,
  DeckItem,
  DeckOp,
  DeckState,
  DeckStep,
  PartMark,
  Proposal,
} from '@quendal/design-system/deck-rules/records'
import { createListeners } from '@quendal/kit/listeners'
import { ownValue } from '@quendal/kit/own-value'
import type { AnswerBooks, AnswerMark, EntryName, EntryValue } from './answer-books'
import type { DeckBinding, DeckBindingState } from './binding'
import { keepList, keepRecord } from './keep-same'
import { ProposalWrites } from './proposal-writes'
import type { ProposalSource } from './source'

/**
 * How long the deck waits for a next card before it shows an error; the error's details report it
 * too.
 */
const NEXT_CARD_MS = 30_000
/**
 * More cards are asked for once this many or fewer are unanswered.
 */
const LOAD_MORE_AT = 3

/**
 * An entry laid over the host's; a null value hides the host's entry. It holds until the host's
 * entry no longer reads as `over`.
 */
interface Overlay<Value> {
  readonly value: Value | null
  /** The host's entry as JSON when the mark was made. */
  readonly over: string
}

type RawItem = ReturnType<typeof toDeckItem>

/**
 * The proposal is replaced in place when the host lists the card again. `drawn` keeps the last
 * item with the four inputs it was made from, so it can be reused while none of them changes.
 */
interface Card {
  proposal: Proposal
  drawn?: {
    readonly proposal: Proposal
    readonly fallback: readonly Choice[]
    readonly finality: string
    readonly held: string | null
    readonly item: RawItem
  }
}

/**
 * Comparing text lets a host rebuild an equal entry without ending an overlay. The same keys in
 * another order do count as a change.
 */
const entryText = (entry: unknown): string => (entry === undefined ? '' : JSON.stringify(entry))

/**
 * `#takeIn` reconciles the remembered order, marks and overlays with a new source, and `#compute`
 * derives the snapshot that `read` hands out. `apply` sends changes through `ProposalWrites`,
 * which reports back through the `AnswerBooks` methods and then calls `refresh`. Most of those
 * methods change the books without telling readers, so nothing shows until a refresh follows.
 */
export class ProposalBinding implements DeckBinding, AnswerBooks {
  /**
   * Ids of all cards ever listed, in the order they are dealt. Cards that leave the host's list
   * stay in it.
   */
  #order: string[] = []
  readonly #cards = new Map<string, Card>()
  #listed: ReadonlySet<string> = new Set()
  #dealKey: unknown
  /**
   * The person's answers and the host's refusals, by card. Each is tied to the host's answer at
   * that time, and ends when that answer changes.
   */
  readonly #marks = new Map<string, AnswerMark>()
  readonly #overlays: Record<EntryName, Map<string, Overlay<EntryValue>>> = {
    picked: new Map(),
    marked: new Map(),
    categories: new Map(),
  }
  /** What went with the answers that were given here: many a host lists an answer without it. */
  readonly #ownDetails = new Map<string, { readonly answer: string; readonly detail: AnswerDetail | null }>()
  /** The cards that the person answered in this deck. */
  readonly #touched = new Set<string>()
  /** Those whose last answer was one for later, with that answer. */
  readonly #later = new Map<string, string>()
  /**
   * Published with the snapshot, so that a pending write can tell that its card has come back
   * since it was sent.
   */
  readonly #dealtAgain = new Map<string, number>()

  readonly #writes = new ProposalWrites(this)
  readonly #listeners = createListeners('[design-system] a reader of proposals threw')
  #rawItems: readonly RawItem[] = []
  #snapshot: DeckBindingState | undefined
  #waitTimer: ReturnType<typeof setInterval> | undefined
  #waitFailed = false
  /**
   * The number of items at the last request for more, which keeps one count from asking twice.
   */
  #askedForMoreAt: number | undefined
  #isOpen = false

  constructor(private current: ProposalSource) {
    this.#takeIn(current)
  }

  get source(): ProposalSource {
    return this.current
  }

  /**
   * The books must take in the source before the refresh, since the snapshot is computed from
   * both.
   */
  setSource(source: ProposalSource): void {
    if (source === this.current) return
    this.current = source
    this.#takeIn(source)
    this.refresh()
  }

  /** Runs while the deck is in the page: asks for more cards, and waits for the next one. */
  open(): () => void {
    this.#isOpen = true
    this.#followCards()
    return () => {
      // Following the cards once more after closing stops the timer and clears a failed wait.
      this.#isOpen = false
      this.#followCards()
    }
  }

  read(): DeckBindingState {
    this.#snapshot ??= this.#compute()
    return this.#snapshot
  }

  readonly subscribe = this.#listeners.subscribe

  /**
   * Readers are told just when the computed snapshot is another object than before, which relies
   * on unchanged parts being kept by identity.
   */
  refresh(): void {
    const before = this.#snapshot
    this.#snapshot = this.#compute()
    this.#followCards()
    if (this.#snapshot !== before) this.#listeners.tell()
  }

  apply = (ops: readonly DeckOp[], options: { signal?: AbortSignal } = {}) => this.#writes.apply(ops, options.signal)

  given(ops: readonly DeckOp[]): void {
    for (const op of ops) {
      const proposal = op.kind === 'answer' && this.#cards.get(op.itemId)?.proposal
      if (proposal) this.current.given?.(proposal, op.answer, op.detail ?? null)
    }
  }

  retry(): void {
    // Read before it is reset: the page is reloaded only when a wait had failed and the host has
    // no `retry` of its own.
    const waited = this.#waitFailed
    this.#waitFailed = false
    if (this.current.retry) this.current.retry()
    else if (waited) window.location.reload()
    this.refresh()
  }

  /** What the person can undo of an earlier visit. */
  history(): readonly DeckStep[] {
    const { answered = {}, revisit, final, takeBack, undoUntil } = this.current
    if (revisit) return []
    const { items } = this.read()
    const byId = new Map(items.map((item) => [item.id, item]))
    const steps = Object.entries(answered).flatMap(([itemId, answer]) => {
      const item = byId.get(itemId)
      if (!item || this.#isHeldLater(itemId)) return []
      const choice = findAnswer(item.answers, answer, item.more)
      // A final choice cannot be undone. Any other choice needs a host that takes answers back and
      // is not final as a whole, unless the choice requeues its card. An answer that matches no
      // choice passes this test.
      if (choice && (choice.final || (!choice.requeue && (final || !takeBack)))) return []
      // Without `undoUntil` there is no limit. With it, a card it does not name gets 0 and so
      // counts as expired.
      const until = undoUntil ? (undoUntil[itemId] ?? 0) : Number.POSITIVE_INFINITY
      if (until <= Date.now()) return []
      const step: DeckStep = {
        ops: [{ kind: 'answer', itemId, answer }],
        inverse: [{ kind: 'answer', itemId, answer: null }],
        from: null,
      }
      return [{ step, until }]
    })
    // Puts the step that can be undone longest at the end.
    if (undoUntil) steps.sort((one, other) => one.until - other.until)
    return steps.map(({ step }) => step)
  }

  proposalOf = (id: string): Proposal | undefined => this.#cards.get(id)?.proposal

  hostAnswer = (id: string): string | null => ownValue(this.current.answered ?? {}, id) ?? null

  laterAnswer = (id: string): string | undefined => this.#later.get(id)

  choiceOf(id: string, answer: string): Choice | undefined {
    const proposal = this.proposalOf(id)
    return (proposal?.answers ?? this.current.answers).find((choice) => choice.id === answer)
  }

  /**
   * Gives back an undo that works just for the call that added the card. A failed second write
   * therefore does not untouch a card that an earlier write had touched.
   */
  touch(id: string): () => void {
    if (this.#touched.has(id)) return () => undefined
    this.#touched.add(id)
    return () => void this.#touched.delete(id)
  }

  /**
   * Called once the host has taken an answer or a take-back. A choice for later is remembered
   * apart, and a transient one leaves no mark, so the host's own answer shows again.
   */
  noteAnswer(id: string, answer: string | null, mark: Omit<AnswerMark, 'answer'>): void {
    this.#later.delete(id)
    const choice = answer === null ? undefined : this.choiceOf(id, answer)
    if (answer !== null && choice?.later) this.#later.set(id, answer)
    if (answer !== null) this.#ownDetails.set(id, { answer, detail: mark.detail })
    if (choice?.transient) this.#marks.delete(id)
    else this.#marks.set(id, { ...mark, answer })
    this.#dealAgainIfNew(id)
  }

  noteRefusal(id: string, refused: string): void {
    const over = this.hostAnswer(id)
    // A null answer shows the card unanswered, while `held` keeps what the host still has.
    // `answerAtHost` runs before the new mark is set, so it reads the previous one.
    this.#marks.set(id, { answer: null, over, detail: null, refused, held: this.answerAtHost(id) })
  }

  /**
   * What the host is believed to hold, as opposed to what is shown. A mark counts just while the
   * host's answer is the one it was made over; for a refusal it is `held` that counts, not the
   * null that is drawn.
   */
  answerAtHost(id: string): string | null {
    const host = this.hostAnswer(id)
    const mark = this.#marks.get(id)
    if (!mark || mark.over !== host) return host
    return mark.refused === undefined ? mark.answer : (mark.held ?? null)
  }

  leaveLater = (id: string): void => void this.#later.delete(id)

  dropMark(id: string, answer: string): void {
    // A newer answer to the card has replaced the mark by then and must survive the failure of the
    // older one.
    if (this.#marks.get(id)?.answer !== answer) return
    this.#marks.delete(id)
    this.#moveToEnd(id)
    this.refresh()
  }

  noteEntry(name: EntryName, key: string, value: EntryValue | null): void {
    this.#overlays[name].set(key, { value, over: entryText(this.current[name]?.[key]) })
  }

  #isHeldLater = (id: string): boolean => this.read().heldLater.includes(id)

  #moveToEnd(id: string): void {
    this.#order = [...this.#order.filter((other) => other !== id), id]
  }

  /**
   * Deals a card again when it has a new version that the host lists as unanswered. If version 1
   * was answered and the list now has version 2, the mark goes, the card moves to the end and its
   * count rises by one.
   */
  #dealAgainIfNew(id: string): void {
    const mark = this.#marks.get(id)
    const version = this.proposalOf(id)?.version
    if (mark?.answer == null || version === undefined || version === mark.version || this.hostAnswer(id) !== null)
      return
    this.#marks.delete(id)
    this.#moveToEnd(id)
    this.#dealtAgain.set(id, (this.#dealtAgain.get(id) ?? 0) + 1)
  }

  /** Brings all that the deck remembers in line with a new source. */
  #takeIn(source: ProposalSource): void {
    const { proposals, dealKey, resumeAt } = source
    const listed = new Set<string>()
    const news: string[] = []
    for (const proposal of proposals) {
      const { id } = proposal
      // The first card with an id wins; later ones are left out of the order too.
      if (listed.has(id)) {
        warnOfDeck(`two cards have the id "${id}"; they count as one.`)
        continue
      }
      listed.add(id)
      const card = this.#cards.get(id)
      // Keeping the entry keeps its drawn item, which is reused if the host passes the same
      // proposal object again.
      if (card) card.proposal = proposal
      else {
        this.#cards.set(id, { proposal })
        news.push(id)
      }
    }
    this.#listed = listed

    // True until a source first brings cards, so `resumeAt` still counts after an empty start but
    // not once cards are dealt.
    const fills = this.#order.length === 0
    if (!fills && dealKey !== undefined && dealKey !== this.#dealKey) {
      // A new deal key puts the host's order first and the cards it no longer lists last: a, b, c
      // with c, d listed becomes c, d, a, b.
      this.#order = [...listed, ...this.#order.filter((id) => !listed.has(id))]
    } else if (news.length > 0) this.#order = [...this.#order, ...news]
    this.#dealKey = dealKey ?? this.#dealKey

    const place = fills && resumeAt != null ? this.#order.indexOf(resumeAt) : 0
    if (place > 0) {
      const before = this.#order.slice(0, place)
      const isAnswered = (id: string) => this.hostAnswer(id) !== null
      // The deck resumes at the named card, and unanswered ones before it go to the end. With a,
      // b, c, d, resuming at c and just a answered, the order becomes a, c, d, b.
      this.#order = [
        ...before.filter(isAnswered),
        ...this.#order.slice(place),
        ...before.filter((id) => !isAnswered(id)),
      ]
    }

    for (const [id, mark] of this.#marks) {
      const answer = this.hostAnswer(id)
      // Any change of the host's answer ends the mark, even one to a third answer, because the
      // host then knows more than the mark does.
      if (answer !== mark.over) {
        // The host lists late what it had refused, or seemed to: the person still has to give it.
        if (mark.refused !== undefined && mark.over === null && answer === mark.refused) {
          this.#marks.set(id, { ...mark, over: answer })
        } else this.#marks.delete(id)
      }
      this.#dealAgainIfNew(id)
    }
    for (const name of ['picked', 'marked', 'categories'] as const) {
      for (const [key, { over }] of this.#overlays[name]) {
        if (entryText(source[name]?.[key]) !== over) this.#overlays[name].delete(key)
      }
    }
  }

  #overlaid<Value extends EntryValue>(name: EntryName): Readonly<Record<string, Value>> {
    const entries = (this.current[name] ?? {}) as Readonly<Record<string, Value>>
    // Handing back the host's own object avoids a needless copy when nothing is laid over it.
    if (this.#overlays[name].size === 0) return entries
    const laid = new Map(Object.entries(entries))
    for (const [key, { value }] of this.#overlays[name]) {
      if (value === null) laid.delete(key)
      else laid.set(key, value as Value)
    }
    return Object.fromEntries(laid)
  }

  #itemOf(card: Card, finality: Finality, held: string | null): RawItem {
    const { answers: fallback } = this.current
    const { proposal, drawn } = card
    // Compared as text because `#compute` builds a new finality object each time; the proposal and
    // the fallback are compared by identity.
    const finalityText = JSON.stringify(finality)
    const isSame =
      drawn?.proposal === proposal &&
      drawn.fallback === fallback &&
      drawn.finality === finalityText &&
      drawn.held === held
    if (isSame) return drawn.item
    const item = toDeckItem(proposal, fallback, finality, held)
    card.drawn = { proposal, fallback, finality: finalityText, held, item }
    return item
  }

  #compute(): DeckBindingState {
    const source = this.current
    const before = this.#snapshot
    const finality = { final: source.final, noTakeBack: !source.takeBack, irreversible: source.irreversible }
    const items: RawItem[] = []
    const lateItems: RawItem[] = []
    const answers: Record<string, string> = {}
    const details: Record<string, AnswerDetail> = {}
    for (const id of this.#order) {
      const card = this.#cards.get(id)
      const isTouched = this.#touched.has(id)
      // A card that the host has dropped stays if the person answered it here, unless that answer
      // was one for later.
      if (!card || !(this.#listed.has(id) || (isTouched && !this.#later.has(id)))) continue
      const host = this.hostAnswer(id)
      const mark = this.#marks.get(id)
      // A mark wins even when its answer is null, as after a refusal or a take-back. On a revisit
      // the host's answer stays hidden until the person answers the card here.
      const answer = mark ? mark.answer : source.revisit && !isTouched ? null : host
      const item = this.#itemOf(card, finality, source.revisit ? host : null)
      // Such a card goes to the end and gets no entry in `answers`, so it still counts as
      // remaining.
      if (answer !== null && this.choiceOf(id, answer)?.later) {
        lateItems.push(item)
        continue
      }
      items.push(item)
      if (answer === null) continue
      answers[id] = answer
      const own = this.#ownDetails.get(id)
      // Without a mark the host's detail comes first. The one remembered here is used just if it
      // belongs to the same answer.
      const detail = mark
        ? mark.detail
        : (source.answeredDetail?.[id] ?? (own?.answer === answer ? own.detail : undefined))
      if (detail) details[id] = detail
    }

    const rawItems = keepList(this.#rawItems, [...items, ...lateItems])
    // Conditions are read again just when the list has changed. This must come before `#rawItems`
    // is replaced below, or the comparison would always hold.
    const drawn =
      before && rawItems === this.#rawItems
        ? before.items
        : rawItems.some(({ showIf }) => showIf !== undefined)
          ? readShowIfs(rawItems)
          : (rawItems as readonly DeckItem[])
    this.#rawItems = rawItems

    const state: DeckState = {
      answers: keepRecord(before?.state.answers, answers),
      details: keepRecord(before?.state.details, details),
      picks: keepRecord(before?.state.picks, this.#overlaid<string>('picked')),
      parts: keepRecord(before?.state.parts, this.#overlaid<readonly PartMark[]>('marked')),
      categories: keepRecord(before?.state.categories, this.#overlaid<DeckCategory>('categories')),
    }
    // Five items with five answers leave 0, and the deck may wait for a card. One card held for
    // later leaves 1, and it does not.
    const waits = this.#waitsForCard(rawItems.length - Object.keys(answers).length)
    const failure = waits && this.#waitFailed ? this.#waitFailure(answers, before) : undefined
    return keepRecord(before, {
      status: failure ? 'error' : waits ? 'loading' : source.status,
      error: failure?.error ?? source.error,
      errorDetails: failure?.errorDetails,
      items: drawn,
      state: keepRecord(before?.state, state),
      rules: this.#rulesOf(finality),
      heldLater: keepList(
        before?.heldLater ?? [],
        lateItems.map(({ id }) => id),
      ),
      undoUntil: source.undoUntil,
      dealtAgain: keepRecord(before?.dealtAgain, Object.fromEntries(this.#dealtAgain)),
      answerAgain: !source.takeBack && !source.irreversible,
      total: source.more?.total,
    })
  }

  #spread: { choices: readonly Choice[]; text: string; rules: DeckBindingState['rules'] } | undefined

  #rulesOf(finality: Finality): DeckBindingState['rules'] {
    const { answers: choices } = this.current
    const text = JSON.stringify(finality)
    // Gives the same rules object until the choices or the finality change, so the snapshot can
    // stay the same too.
    if (this.#spread?.choices !== choices || this.#spread.text !== text) {
      const { edges, more } = spreadChoices(applyFinality(choices, finality))
      this.#spread = { choices, text, rules: { key: edges, more } }
    }
    return this.#spread.rules
  }

  /** With a known total, a host may keep `more` to the end. */
  #isMoreToCome(): boolean {
    const { more, dealing } = this.current
    // An undefined `total` makes the comparison false, so more is still expected. The order counts
    // cards that have left the list as well.
    return Boolean(dealing) || (more !== undefined && !(this.#order.length >= more.total))
  }

  #waitsForCard = (remaining: number): boolean =>
    remaining === 0 && this.current.status === 'ready' && this.#isMoreToCome()

  #waitFailure(answers: Readonly<Record<string, string>>, before: DeckBindingState | undefined) {
    // Keeps the first error and its details through later refreshes, instead of making a new error
    // each time.
    if (before?.errorDetails) return before
    const { proposals, dealing = false, more } = this.current
    const errorDetails = {
      waited_ms: NEXT_CARD_MS,
      proposal_keys: [...this.#listed],
      answered_keys: Object.keys(answers),
      dealing,
      more: more?.total ?? null,
      versions: Object.fromEntries(
        proposals.filter(({ version }) => version !== undefined).map(({ id, version }) => [id, version]),
      ),
      writes_out: this.#writes.inFlight,
    }
    return { error: new Error('The next card did not come.'), errorDetails }
  }

  /** Asks for more cards in time, and gives up waiting for one that does not come. */
  #followCards(): void {
    const { items, state } = this.read()
    const { more } = this.current
    const remaining = items.length - Object.keys(state.answers).length
    // A card that came, a closed deck or a source that is not ready ends the wait and clears its
    // failure.
    if (!this.#isOpen || !this.#waitsForCard(remaining)) {
      this.#stopWaiting()
      this.#waitFailed = false
    } else if (this.#waitTimer === undefined && !this.#waitFailed) {
      // An interval, not a timeout: a tick during a running write is passed over, and the next one
      // tries again.
      this.#waitTimer = setInterval(() => {
        if (this.#writes.inFlight > 0) return
        this.#stopWaiting()
        // Set before the refresh, which comes back to `#followCards` and would otherwise start a
        // new timer.
        this.#waitFailed = true
        this.refresh()
      }, NEXT_CARD_MS)
    }
    const asks = this.#isOpen && more !== undefined && this.#isMoreToCome() && remaining <= LOAD_MORE_AT
    if (!asks || this.#askedForMoreAt === items.length) return
    // Noted before the call, since a host that loads at once may bring a new source and lead back
    // here. A load that brings no cards is not repeated until the number of items changes.
    this.#askedForMoreAt = items.length
    more.load()
  }

  #stopWaiting(): void {
    clearInterval(this.#waitTimer)
    this.#waitTimer = undefined
  }
}
