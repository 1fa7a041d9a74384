/*
 * Carries one directive out through the host's `confirm` and keeps the state that a card shows for
 * it. Each card has its own state and also sees the outcome shared under the same `confirm` and
 * key; `shown` picks between the two. `run` goes through a fixed order: ask the host about an
 * earlier failure, ask the person, look once more at the shared outcome, then apply. `check` reads
 * from the host whether the directive has run already and repeats that while it is in flight.
 * Whatever the host answers is treated as unknown and narrowed first.
 */
import type { DecodedDirective, DirectiveItem } from '@quendal/content-ir/directives'
import { isFiniteNumber } from '@quendal/kit/format'
import { createListeners } from '@quendal/kit/listeners'
import { messageOf } from '@quendal/kit/message-of'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { type AppliedState, type ApplyState, personOfOutcomes, sharedOutcome, shareOutcome } from './apply-state'
import type { AppliedRecord, ApplyRequest, ApplyStateAnswer, ConfirmAnswer, DirectiveHost } from './host'
import { fromHost } from './host-calls'
import { bumpRecordRevision } from './record-revisions'

export const APPLY_RECHECK_MS = 2000
/**
 * Counts the rereads after the first read: 30 waits of 2000 ms, so a check gives up after about a
 * minute plus the time of the reads.
 */
export const APPLY_RECHECK_MAX = 30

/**
 * `check` compares the state with these objects by identity. A fresh object with the same status
 * would not be recognised as idle or waiting.
 */
const IDLE: ApplyState = { status: 'idle' }
const CHECKING: ApplyState = { status: 'checking' }
const FINISHING: ApplyState = { status: 'finishing' }
const ASKING: ApplyState = { status: 'asking' }

const NOT_ASKED = 'We could not ask you to confirm this, so nothing was done.'
const NOT_APPLIED = "That couldn't be applied just now. Please try again."

type Directive = Pick<DecodedDirective, 'slug' | 'directiveClass' | 'parsed' | 'items'>

/** Two cards with one key show the same directive. */
export const directiveKeyOf = ({ slug, items }: Directive, conversationId: string | null | undefined): string =>
  JSON.stringify([slug, items, conversationId ?? null])

/** The record that an item is about; null when it names none. */
export function recordIdOf({ id }: DirectiveItem): string | null {
  // An id of 0 becomes "0", which is kept. A blank text counts as no id, and " a " becomes "a".
  if (typeof id === 'number') return `${id}`
  return (typeof id === 'string' && id.trim()) || null
}

const changesRecords = ({ directiveClass }: Directive) => directiveClass === 'update' || directiveClass === 'delete'

/**
 * Empty for a create, whose items name no record that exists yet. Items without an id drop out: an
 * update of `{ id: 7 }` and `{ name: 'A' }` gives ["7"].
 */
export const targetIdsOf = (directive: Directive): string[] =>
  changesRecords(directive) ? directive.items.flatMap((item) => recordIdOf(item) ?? []) : []

/**
 * The constructor and `check` share this test, so a card that starts out as `checking` is also one
 * that `check` will follow.
 */
const checksWhetherApplied = (host: DirectiveHost, { parsed, items }: Directive): boolean =>
  host.applyState !== undefined && parsed.executes && items.length > 0

/**
 * Drops single entries that are no records or have no text id, and keeps the rest.
 */
const recordsOf = (records: unknown): AppliedRecord[] =>
  Array.isArray(records) ? records.filter((record) => isRecord(record) && typeof record.id === 'string') : []

const outcomeOf = ({ message, records, before }: ConfirmAnswer | ApplyStateAnswer) => ({
  message: (typeof message === 'string' && message.trim()) || null,
  records: recordsOf(records),
  before: Array.isArray(before) ? before : null,
})

const countOf = (count: unknown) => (isFiniteNumber(count) ? count : 0)

interface Press {
  readonly nounLabel: string
  /** Run once more what has run already. */
  readonly again: boolean
  /** Whether the card still shows the directive. */
  isCurrent(): boolean
}

/** The applying of one directive, as one card sees it. It draws nothing. */
export class DirectiveApply {
  /** The host of the page, which may change. */
  host: DirectiveHost
  readonly key: string
  #own: ApplyState
  /** The shared outcome that the card doesn't show, because its own state is newer. It counts again once it changes. */
  #covered: { readonly outcome: ApplyState | undefined } | undefined
  /**
   * Kept apart from the state, so that the earlier outcome stays in view while the question is
   * open.
   */
  #asksAgain = false
  readonly #listeners = createListeners('[kind-directives] a listener of a directive threw')
  #stopCheck = () => {}
  /**
   * The person at the time the card was made. `#settle` compares it before it records anything.
   */
  readonly #person = personOfOutcomes()

  constructor(
    readonly directive: Directive,
    private readonly conversationId: string | null | undefined,
    host: DirectiveHost,
  ) {
    this.host = host
    this.key = directiveKeyOf(directive, conversationId)
    this.#own = checksWhetherApplied(host, directive) ? CHECKING : IDLE
  }

  /**
   * Tells of this card's own changes. What other cards share is told through `subscribeOutcomes`,
   * so a view needs both.
   */
  readonly subscribe = this.#listeners.subscribe

  /** What the card shows. A page's host may have changed since, so the caller names its `confirm`. */
  shown(confirm = this.host.confirm): ApplyState {
    const shared = sharedOutcome(confirm, this.key)
    // The comparison is by identity: an error that covers an `applied` outcome stays in view until
    // a new object is shared, even one with equal content.
    if (this.#own.status === 'asking' || (this.#covered && this.#covered.outcome === shared)) return this.#own
    return shared ?? this.#own
  }

  /** Whether the question before another run is open. */
  readonly isAskedAgain = (): boolean => this.#asksAgain

  /** Finds out whether the directive has run already, and follows it while it runs. Answers how to stop. */
  check(): () => void {
    // One check at a time. Two chains of reads would both write to the same state.
    this.#stopCheck()
    const { applyState, confirm } = this.host
    if (!applyState || !checksWhetherApplied(this.host, this.directive)) return () => {}
    let isStopped = false
    let timer: ReturnType<typeof setTimeout> | undefined
    // If a press has moved the card on to another state in the meantime, a late read must not
    // overwrite it.
    const isWaiting = () => this.#own === CHECKING || this.#own === FINISHING

    const read = async (rereads: number): Promise<void> => {
      const answer = await this.#askState(applyState)
      // Stopping clears the timer but can't call back a read that is under way, so its answer is
      // dropped here.
      if (isStopped) return
      const covers = this.#covered !== undefined
      if (answer?.state === 'applied') {
        // A covered outcome is the failure of a run that has now turned out well, so the result is
        // shared and replaces it on all cards. Otherwise it is kept for this card alone.
        if (confirm && covers && isWaiting()) this.#settle(confirm, this.#foundApplied(answer))
        else if (isWaiting() || this.#own === IDLE) this.#set(this.#foundApplied(answer))
      } else if (answer?.state === 'in_flight' && rereads < APPLY_RECHECK_MAX) {
        // Passes the cover on. Without it `#set` would lift the cover and the old shared error
        // would show again.
        if (isWaiting()) this.#set(FINISHING, covers)
        timer = setTimeout(read, APPLY_RECHECK_MS, rereads + 1)
      } else if (isWaiting()) this.#set(IDLE)
    }
    void read(0)
    this.#stopCheck = () => {
      isStopped = true
      clearTimeout(timer)
    }
    return this.#stopCheck
  }

  /**
   * Every wait in here gives other cards time to act, so what was true at the press is looked at
   * again before `confirm` is called.
   */
  async run({ nounLabel, again, isCurrent }: Press): Promise<void> {
    const { confirm, ask } = this.host
    const previous = this.shown()
    if (!confirm || this.#asksAgain || previous.status === 'asking' || previous.status === 'applying') return
    // Read before the first wait. If the shared object differs later, something has come out since
    // the press.
    const before = sharedOutcome(confirm, this.key)
    if (previous.status === 'error' && !(await this.#mayTryAgain(confirm, previous, isCurrent))) return
    if (ask && !(await this.#isConfirmed(ask, previous, { nounLabel, again, isCurrent }))) return

    // Another card of this directive may have been pressed, and run it, at the same time.
    const now = sharedOutcome(confirm, this.key)
    // An applied outcome that is new since the press counts as this run. An old one counts only
    // without `again` and without failures, so after `failed: 1` a retry goes through.
    const hasRun = now?.status === 'applied' && (now !== before || (!again && now.failed === 0))
    if (now?.status !== 'applying' && !hasRun) await this.#apply(confirm, previous, again)
  }

  /**
   * Anything but a plain `true` is a no. A first run shows `asking` meanwhile; a further run
   * leaves the state alone and raises the flag instead.
   */
  async #isConfirmed(
    ask: NonNullable<DirectiveHost['ask']>,
    previous: ApplyState,
    { nounLabel, again, isCurrent }: Press,
  ): Promise<boolean> {
    const { slug: directive, items } = this.directive
    if (again) this.#setAskedAgain(true)
    else this.#set(ASKING)
    try {
      const goesAhead = await ask({ directive, items, nounLabel, ...(again && { again }) })
      if (!isCurrent()) return false
      this.#set(again ? previous : IDLE)
      return goesAhead === true
    } catch (failure) {
      // Covers the shared outcome, which would otherwise be shown in place of this message.
      if (isCurrent()) this.#set({ status: 'error', message: textFieldOf(failure, 'message') || NOT_ASKED }, true)
      return false
    } finally {
      // Runs on the early returns as well. A flag left up would make `run` drop every later press.
      this.#setAskedAgain(false)
    }
  }

  /**
   * Shares `applying` before its first wait. Nothing can come between that and the last look in
   * `run`, so two cards can't both start.
   */
  async #apply(confirm: NonNullable<DirectiveHost['confirm']>, previous: ApplyState, again: boolean) {
    // The card also keeps this state itself, since the host may bring another `confirm` before the answer comes.
    this.#settle(confirm, { status: 'applying', startedAt: Date.now() })
    let outcome: ApplyState
    try {
      const answer = await confirm({ ...this.#request(), ...(again && { force: true }) })
      // Thrown inside the `try`, so an answer of the wrong shape ends as an ordinary failure.
      if (!isRecord(answer)) throw new Error(NOT_APPLIED)
      outcome = appliedOf(answer, previous, again)
      for (const { id } of outcome.records) bumpRecordRevision(id)
    } catch (failure) {
      outcome = { status: 'error', message: textFieldOf(failure, 'message') || NOT_APPLIED }
    }
    // Done after a failure too, since some of the records may have changed by then. The revisions
    // go up before the outcome is told.
    for (const id of targetIdsOf(this.directive)) bumpRecordRevision(id)
    this.#settle(confirm, outcome)
  }

  /** Nobody knows whether a directive that failed has run, so the host is asked before it runs again. */
  async #mayTryAgain(
    confirm: NonNullable<DirectiveHost['confirm']>,
    failure: ApplyState,
    isCurrent: () => boolean,
  ): Promise<boolean> {
    const { applyState } = this.host
    // A host that can't be asked leaves the decision to the press.
    if (!applyState) return true
    this.#set(ASKING)
    const answer = await this.#askState(applyState)
    if (!isCurrent()) return false
    if (answer?.state === 'applied') this.#settle(confirm, this.#foundApplied(answer))
    else if (answer?.state === 'in_flight') {
      // The shared outcome is still the error, so it has to be covered for the card to show that
      // the run goes on.
      this.#set(FINISHING, true)
      this.check()
    } else {
      this.#set(failure)
      // Undefined means that the read failed, and then nothing is run. Any other answer that gets
      // here, such as `none`, lets the press go ahead.
      return answer !== undefined
    }
    return false
  }

  async #askState(applyState: NonNullable<DirectiveHost['applyState']>): Promise<ApplyStateAnswer | undefined> {
    try {
      // An empty answer is turned into an object, which leaves undefined to mean a failed read.
      return (await applyState(this.#request())) ?? { state: '' }
    } catch (failure) {
      const message = `[kind-directives] Could not read whether ${this.directive.slug} was already applied: ${messageOf(failure)}`
      reportDirectiveError(this.host, message)
      return undefined
    }
  }

  #request(): ApplyRequest {
    const { slug, items } = this.directive
    return { __kind: slug, items, ...(this.conversationId && { conversationId: this.conversationId }) }
  }

  /**
   * The number of items stands in for the applied count, with no failures. A missing or unusable
   * `copies` gives max(1, 0) = 1.
   */
  #foundApplied(answer: ApplyStateAnswer): AppliedState {
    const applied = this.directive.items.length
    return { status: 'applied', applied, failed: 0, copies: Math.max(1, countOf(answer.copies)), ...outcomeOf(answer) }
  }

  #settle(confirm: NonNullable<DirectiveHost['confirm']>, state: ApplyState): void {
    // An answer that arrives after another person took over is dropped, both for the card and for
    // the shared outcomes.
    if (this.#person !== personOfOutcomes()) return
    this.#set(state)
    shareOutcome(confirm, this.key, state)
  }

  #set(state: ApplyState, covers = false): void {
    // Remembers which shared object is covered at this moment; a call without `covers` lifts an
    // earlier cover.
    this.#covered = covers ? { outcome: sharedOutcome(this.host.confirm, this.key) } : undefined
    this.#own = state
    this.#listeners.tell()
  }

  #setAskedAgain(asksAgain: boolean): void {
    this.#asksAgain = asksAgain
    this.#listeners.tell()
  }
}

/**
 * Copies grow with `again` alone: after 2 copies a further run gives 3, while a retry keeps 2. A
 * further run also keeps the earlier `before` if there is one, so the values still date from ahead
 * of the first run.
 */
function appliedOf(answer: ConfirmAnswer, previous: ApplyState, again: boolean): AppliedState {
  const { before, ...outcome } = outcomeOf(answer)
  const last = previous.status === 'applied' ? previous : undefined
  return {
    status: 'applied',
    applied: countOf(answer.applied),
    failed: countOf(answer.failed),
    ...outcome,
    copies: Math.max(1, last?.copies ?? 0) + (again ? 1 : 0),
    before: (again && last?.before) || before,
  }
}

/**
 * Goes to the console when the host takes no reports, so that the message isn't lost.
 */
export function reportDirectiveError({ reportError }: DirectiveHost, message: string): void {
  if (reportError) fromHost('reportError', reportError, message)
  else console.error(message)
}
