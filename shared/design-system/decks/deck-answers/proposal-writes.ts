// Turns a deck's changes into calls on its host, one write at a time, so that each answer reaches the host once.

import { opKey } from '@quendal/design-system/deck-rules/operations'
import type { AnswerDetail, AnswerOp, DeckOp, PartMark, Proposal } from '@quendal/design-system/deck-rules/records'
import { isOfflineError, isTimedOutError } from '@quendal/kit/error-sentences'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import type { AnswerBooks } from './answer-books'
import {
  type ChangeRecord,
  isNotGiven,
  type ManyResult,
  type ProposalSource,
  type WriteOptions,
  type WriteResult,
} from './source'
import { isLater, renewLimit, runWithDeadline, WriteTimeoutError } from './write-limit'

const GONE = 'This is no longer waiting for an answer.'

/** What a host's calls are made on: the source itself, or a recorder for `change`. */
interface Calls {
  answer(proposal: Proposal, answer: string, detail: AnswerDetail | null, options: WriteOptions): unknown
  takeBack?(proposal: Proposal, answer: string, options: WriteOptions): unknown
  pick?(group: string, proposal: Proposal | null, options: WriteOptions): unknown
  mark?(proposal: Proposal, parts: readonly PartMark[], options: WriteOptions): unknown
  category?(name: string, category: object | null, options: WriteOptions): unknown
}

/** How far the write of several changes has come. */
interface Progress {
  readonly saved: Set<DeckOp>
  /** What the host did not want, and why. */
  readonly declined: Map<DeckOp, string>
  /** Why each of several failed. */
  readonly errors: Map<DeckOp, unknown>
}

/** The write of several changes of which some were not saved. The cause tells why. */
export class PartlySavedError extends Error {
  override name = 'PartlySavedError'
  readonly refusedItems: readonly string[]

  constructor(
    override readonly cause: unknown,
    readonly unsaved: readonly DeckOp[],
    /** Those of them that did not fail: the host did not want them, and says why. */
    readonly declined: ReadonlyMap<DeckOp, string>,
  ) {
    super(typeof fieldOf(cause, 'message') === 'string' ? String(fieldOf(cause, 'message')) : '', { cause })
    this.refusedItems = unsaved.flatMap((op) => (op.kind === 'answer' ? [op.itemId] : []))
  }
}

/** A host may answer an error instead of throwing it. */
export function errorOfResult(result: unknown): { readonly error: unknown } | undefined {
  if (!isRecord(result) || result.error == null || 'later' in result || 'notGiven' in result) return undefined
  return { error: result }
}

function throwIfError(result: unknown): void {
  const failure = errorOfResult(result)
  if (failure) throw failure.error
}

/** Whether the host may have taken what failed: its answer can have been lost on the way. */
const isUncertain = (error: unknown): boolean =>
  error instanceof WriteTimeoutError ||
  !['error', 'refusedItems', 'guidance', 'handled'].some((sign) => fieldOf(error, sign) !== undefined)

/** What makes two writes of a card the same: the answer, and what the person chose and typed with it. */
function answerText({ answer, detail }: Pick<AnswerOp, 'answer' | 'detail'>): string {
  const { option, words, degree, band, off } = detail ?? {}
  return JSON.stringify([answer, option, words, degree, band, off])
}

const takeBackText = (answer: string): string => `\0back\0${answer}`

interface Hung {
  readonly ended: Promise<unknown>
  readonly text: string
}

export class ProposalWrites {
  inFlight = 0
  #chain: Promise<unknown> = Promise.resolve()
  /** Writes that passed the limit and may still reach the host, by card. */
  readonly #hung = new Map<string, Hung>()
  /** What the host took after the deck had given it up. */
  readonly #landedLate = new Map<string, { readonly answer: string | null; readonly text: string }>()
  /** Answers that failed, but may have reached the host. */
  readonly #maybeHeld = new Map<string, string>()
  /** What the host last took, by card: a list that is older than that seems to know nothing of it. */
  readonly #taken = new Map<string, { readonly answer: string; readonly version: unknown }>()
  readonly #keys = new Map<string, { readonly text: string; readonly key: string }>()

  constructor(private readonly books: AnswerBooks) {}

  apply(ops: readonly DeckOp[], signal?: AbortSignal): Promise<WriteResult> {
    const progress: Progress = { saved: new Set(), declined: new Map(), errors: new Map() }
    const run = async () => {
      this.inFlight++
      try {
        return await runWithDeadline((within) => this.#write(ops, within, progress), signal)
      } catch (error) {
        throw this.#noteFailure(ops, progress, error)
      } finally {
        this.inFlight--
        this.books.refresh()
      }
    }
    const written = this.#chain.then(run)
    this.#chain = written.catch(() => undefined)
    return written
  }

  /** The same for every try of the same thing, until the host has it. */
  #keyFor(name: string, text: string): string {
    const kept = this.#keys.get(name)
    if (kept?.text === text) return kept.key
    const key = crypto.randomUUID()
    this.#keys.set(name, { text, key })
    return key
  }

  #knownProposal(id: string): Proposal {
    const proposal = this.books.proposalOf(id)
    if (!proposal) throw new Error(GONE)
    return proposal
  }

  #write(ops: readonly DeckOp[], signal: AbortSignal, progress: Progress): Promise<WriteResult> {
    const { answerMany, change } = this.books.source
    const [first] = ops
    const isBatch =
      answerMany !== undefined &&
      ops.length > 1 &&
      first?.kind === 'answer' &&
      first.answer !== null &&
      ops.every((op) => op.kind === 'answer' && op.answer === first.answer && !op.detail)
    if (isBatch) return this.#writeMany(ops as readonly AnswerOp[], first.answer ?? '', signal, progress)
    if (change && ops.length > 1) return this.#writeChange(ops, signal, progress)
    return this.#writeEach(ops, signal, progress)
  }

  async #writeMany(
    ops: readonly AnswerOp[],
    answer: string,
    signal: AbortSignal,
    { saved }: Progress,
  ): Promise<WriteResult> {
    const { books } = this
    const proposals = ops.map(({ itemId }) => this.#knownProposal(itemId))
    const ids = ops.map(({ itemId }) => itemId)
    const versions = new Map(proposals.map(({ id, version }) => [id, version]))
    const untouch = new Map(ids.map((id) => [id, books.touch(id)]))
    const keys = Object.fromEntries(ops.map((op) => [op.itemId, this.#keyFor(opKey(op), answerText(op))]))
    const batch = `many\0${answer}\0${ids.toSorted().join('\0')}`
    let result: ManyResult | undefined
    try {
      await Promise.all(ops.map((op) => this.#otherWriteEnded(op)))
      for (const proposal of proposals) this.#takeLandedLate(proposal)
      const given = await books.source.answerMany?.(proposals, answer, {
        signal,
        // It changes with the key of any of its cards, which is when that card was answered differently.
        key: this.#keyFor(batch, Object.values(keys).join('\0')),
        keys,
      })
      if (signal.aborted && errorOfResult(given)) return undefined
      throwIfError(given)
      result = isRecord(given) ? given : undefined
    } catch (error) {
      for (const undo of untouch.values()) undo()
      throw error
    }

    const refused = new Set(result?.refused)
    const notGiven = new Set(result?.notGiven)
    for (const op of ops) {
      const id = op.itemId
      if (!refused.has(id) && !signal.aborted) this.#keys.delete(opKey(op))
      if (refused.has(id) || notGiven.has(id)) {
        untouch.get(id)?.()
      } else if (signal.aborted) {
        this.#landedLate.set(id, { answer, text: answerText(op) })
      } else {
        saved.add(op)
        this.#maybeHeld.delete(id)
        this.#taken.set(id, { answer, version: versions.get(id) })
        books.noteAnswer(id, answer, { over: books.hostAnswer(id), detail: null, version: versions.get(id) })
      }
    }
    if (signal.aborted) return undefined
    this.#keys.delete(batch)
    if (refused.size > 0) {
      const refusedItems = ids.filter((id) => refused.has(id) || notGiven.has(id))
      throw Object.assign(new Error(result?.message), { refusedItems })
    }
    if (notGiven.size > 0) return { notGiven: result?.message ?? '', items: ids.filter((id) => notGiven.has(id)) }
    return result?.unconfirmed?.length ? result.message : undefined
  }

  /** Hands the host all changes in one call, which it takes or leaves as a whole. */
  async #writeChange(ops: readonly DeckOp[], signal: AbortSignal, progress: Progress): Promise<WriteResult> {
    const { source } = this.books
    const untouch = ops.map((op) => (op.kind === 'answer' ? this.books.touch(op.itemId) : undefined))
    const leaveAsBefore = () => {
      for (const undo of untouch) undo?.()
    }
    try {
      const result = await this.#writeChanges(source, ops, signal, progress)
      if (isNotGiven(result)) leaveAsBefore()
      return result
    } catch (error) {
      leaveAsBefore()
      throw error
    }
  }

  async #writeChanges(
    source: ProposalSource,
    ops: readonly DeckOp[],
    signal: AbortSignal,
    { saved }: Progress,
  ): Promise<WriteResult> {
    const changes: ChangeRecord[] = []
    const changeKeys: string[] = []
    const notes: (() => void)[] = []
    const record = (change: ChangeRecord, key: string): void => {
      changes.push(change)
      changeKeys.push(key)
    }
    const recorder: Calls = {
      answer: (proposal, answer, detail, { key }) => record({ kind: 'answer', proposal, answer, detail, key }, key),
      takeBack: source.takeBack && ((proposal, was, { key }) => record({ kind: 'takeBack', proposal, was, key }, key)),
      pick: source.pick && ((group, proposal, { key }) => record({ kind: 'pick', group, proposal }, key)),
      mark: source.mark && ((proposal, parts, { key }) => record({ kind: 'mark', proposal, parts }, key)),
      category:
        source.category &&
        ((name, category, { key }) => record({ kind: 'category', name, category: category as never }, key)),
    }
    // What each change notes in the books waits until the host has taken them all.
    for (const op of ops) await this.#writeOp(op, signal, recorder, (note) => notes.push(note))
    if (changes.length > 0) {
      const keys: Record<string, string> = {}
      for (const change of changes) {
        if ('key' in change && change.key) keys[change.proposal.id] = change.key
      }
      const batch = ['change', ...changeKeys].join('\0')
      const result = await source.change?.(changes, { signal, key: this.#keyFor(batch, ''), keys })
      if (signal.aborted) {
        if (!errorOfResult(result) && !isNotGiven(result)) for (const op of ops) this.#noteLandedLate(op)
        return undefined
      }
      throwIfError(result)
      this.#keys.delete(batch)
      if (isNotGiven(result)) return result
    }
    for (const note of notes) note()
    for (const op of ops) saved.add(op)
    return undefined
  }

  #noteLandedLate(op: DeckOp): void {
    if (op.kind === 'answer') this.#landedLate.set(op.itemId, { answer: op.answer, text: answerText(op) })
  }

  /** A change that the host refuses does not hold up the others, unless the host cannot be reached. */
  async #writeEach(
    ops: readonly DeckOp[],
    signal: AbortSignal,
    { saved, declined, errors }: Progress,
  ): Promise<WriteResult> {
    let result: WriteResult
    let failure: { readonly error: unknown } | undefined
    for (const [at, op] of ops.entries()) {
      if (at > 0) renewLimit(signal)
      try {
        const answered = await this.#writeOp(op, signal, this.books.source, (note) => note())
        if (signal.aborted) return result
        result = answered ?? result
        if (isNotGiven(answered)) declined.set(op, answered.notGiven)
        else saved.add(op)
      } catch (error) {
        errors.set(op, error)
        failure ??= { error }
        if (signal.aborted || isOfflineError(error) || isTimedOutError(error)) break
      }
      if (ops.length > 1) this.books.refresh()
    }
    if (failure) throw failure.error
    const [why] = declined.values()
    if (why === undefined) return result
    return { notGiven: why, items: [...declined.keys()].flatMap((op) => (op.kind === 'answer' ? [op.itemId] : [])) }
  }

  async #writeOp(
    op: DeckOp,
    signal: AbortSignal,
    calls: Calls,
    noting: (note: () => void) => void,
  ): Promise<WriteResult> {
    const { books } = this
    if (op.kind === 'answer') return this.#writeAnswer(op, signal, calls, noting)
    const name = opKey(op)
    const options = { signal, key: this.#keyFor(name, JSON.stringify(op)) }
    const keep = (result: unknown, note: () => void) => {
      if (signal.aborted) return
      throwIfError(result)
      noting(() => {
        this.#keys.delete(name)
        note()
      })
    }
    switch (op.kind) {
      case 'pick': {
        if (!calls.pick) throw new Error('This list does not keep a pick.')
        const proposal = op.itemId === null ? null : this.#knownProposal(op.itemId)
        keep(await calls.pick(op.group, proposal, options), () => books.noteEntry('picked', op.group, op.itemId))
        return undefined
      }
      case 'parts': {
        if (!calls.mark) throw new Error('This list does not keep marked words.')
        const proposal = this.#knownProposal(op.itemId)
        keep(await calls.mark(proposal, op.parts, options), () => books.noteEntry('marked', op.itemId, op.parts))
        return undefined
      }
      case 'category': {
        if (!calls.category) throw new Error('This list does not keep categories.')
        const { remove, answer, row } = op
        const category = remove ? null : { name: op.name, answer, ...(row !== undefined && { row }) }
        keep(await calls.category(op.name, category, options), () => books.noteEntry('categories', op.name, category))
        return undefined
      }
      default:
        throw new Error('This list keeps answers only.')
    }
  }

  /**
   * While an earlier write hangs, the same answer may be sent again, since the host knows its key. Another answer waits, or
   * the earlier one would replace it when it arrives.
   */
  async #otherWriteEnded(op: AnswerOp): Promise<void> {
    const hung = this.#hung.get(op.itemId)
    if (hung && hung.text !== answerText(op)) await hung.ended.catch(() => undefined)
  }

  /** What has reached the host after it was given up. The next write of the card is the last to know of it. */
  #takeLandedLate({ id, version }: Proposal) {
    const landed = this.#landedLate.get(id)
    this.#landedLate.delete(id)
    if (landed?.answer) this.#taken.set(id, { answer: landed.answer, version })
    return landed
  }

  async #writeAnswer(
    op: AnswerOp,
    signal: AbortSignal,
    calls: Calls,
    noting: (note: () => void) => void,
  ): Promise<WriteResult> {
    const { books } = this
    const { itemId: id } = op
    const proposal = this.#knownProposal(id)
    const untouch = books.touch(id)
    try {
      await this.#otherWriteEnded(op)
      const landed = this.#takeLandedLate(proposal)
      const { version } = proposal
      if (op.answer === null) {
        const result = await this.#takeBack(op, proposal, landed?.answer, signal, calls, () =>
          noting(() => {
            this.#keys.delete(opKey(op))
            this.#maybeHeld.delete(id)
            this.#taken.delete(id)
            books.noteAnswer(id, null, { over: books.hostAnswer(id), detail: null })
          }),
        )
        if (isNotGiven(result)) untouch()
        return result
      }

      const { answer, detail = null } = op
      const text = answerText(op)
      let result: unknown
      if (landed?.text !== text) {
        result = await calls.answer(proposal, answer, detail, { signal, key: this.#keyFor(opKey(op), text) })
        const isTaken = !errorOfResult(result) && !isNotGiven(result)
        if (signal.aborted) {
          if (isTaken) this.#landedLate.set(id, { answer, text })
          return undefined
        }
        throwIfError(result)
      }
      noting(() => {
        this.#keys.delete(opKey(op))
        if (isNotGiven(result)) {
          untouch()
          return
        }
        this.#maybeHeld.delete(id)
        this.#taken.set(id, { answer, version })
        // The list may have been read again during the write.
        books.noteAnswer(id, answer, { over: books.hostAnswer(id), detail, version })
      })
      if (isLater(result as WriteResult)) {
        const { later } = result as { later: Promise<unknown> }
        later.catch(() => books.dropMark(id, answer))
      }
      return result as WriteResult
    } catch (error) {
      untouch()
      throw error
    }
  }

  async #takeBack(
    op: AnswerOp,
    proposal: Proposal,
    landed: string | null | undefined,
    signal: AbortSignal,
    calls: Calls,
    noteTakenBack: () => void,
  ): Promise<WriteResult> {
    const { books } = this
    const { itemId: id } = op
    const host = books.hostAnswer(id)
    const later = books.laterAnswer(id)
    if (later !== undefined && !books.source.takeBack && host !== later) {
      books.leaveLater(id)
      noteTakenBack()
      return undefined
    }
    const was = landed ?? later ?? this.#maybeHeld.get(id) ?? books.answerAtHost(id) ?? this.#takenOf(proposal)
    if (was !== null) {
      if (!calls.takeBack) throw new Error('This answer cannot be taken back.')
      const key = this.#keyFor(opKey(op), takeBackText(was))
      const result = await calls.takeBack(proposal, was, { signal, key })
      if (signal.aborted) {
        if (!errorOfResult(result) && !isNotGiven(result))
          this.#landedLate.set(id, { answer: null, text: answerText(op) })
        return undefined
      }
      throwIfError(result)
      // The host keeps the answer.
      if (isNotGiven(result)) return result
    }
    noteTakenBack()
    return undefined
  }

  /** Nothing for a card that has come back in another version since. */
  #takenOf({ id, version }: Proposal): string | null {
    const taken = this.#taken.get(id)
    return taken && taken.version === version ? taken.answer : null
  }

  #noteHung(op: AnswerOp, ended: Promise<unknown>): void {
    const hung = { ended, text: answerText(op) }
    this.#hung.set(op.itemId, hung)
    const forget = () => this.#hung.get(op.itemId) === hung && this.#hung.delete(op.itemId)
    ended.then(forget, forget)
  }

  /** The cards that the host did not take show unanswered again. The answer is the error to go on with. */
  #noteFailure(ops: readonly DeckOp[], { saved, declined, errors }: Progress, error: unknown): unknown {
    const refusedItems: unknown = fieldOf(error, 'refusedItems')
    const unsaved = ops.filter((op) =>
      Array.isArray(refusedItems) ? op.kind === 'answer' && refusedItems.includes(op.itemId) : !saved.has(op),
    )
    for (const op of unsaved) {
      if (op.kind !== 'answer' || declined.has(op)) continue
      if (error instanceof WriteTimeoutError) this.#noteHung(op, error.stillRunning)
      if (op.answer === null) continue
      if (isUncertain(errors.get(op) ?? error)) this.#maybeHeld.set(op.itemId, op.answer)
      this.books.noteRefusal(op.itemId, op.answer)
    }
    const isPart = (unsaved.length < ops.length || declined.size > 0) && !Array.isArray(refusedItems)
    return isPart ? new PartlySavedError(error, unsaved, declined) : error
  }
}
