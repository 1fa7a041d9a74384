// A host for decks that can be slow, silent, forgetful or refusing.
import type { AnswerDetail, Choice, Proposal } from '@quendal/design-system/deck-rules/records'
import {
  type ChangeRecord,
  isNotGiven,
  type ListWriteOptions,
  type ProposalSource,
  type WriteOptions,
  type WriteResult,
} from '../source'

/**
 * What becomes of one call. "lost": taken, but the response is lost. "dropped": never arrives. "silent": nothing comes
 * back, and it may land late. "refused": a clear no. "forgotten": taken, but listed only later.
 */
export type Fate = 'taken' | 'slow' | 'lost' | 'dropped' | 'silent' | 'refused' | 'notGiven' | 'forgotten'

interface HeldAnswer {
  readonly answer: string
  readonly detail: AnswerDetail | null
}

export interface PretendHostOptions {
  readonly proposals: readonly Proposal[]
  readonly answers: readonly Choice[]
  fate?(call: string, id: string): Fate
  readonly slowMs?: number
  /** When the silent calls land after all; never without. */
  readonly landsAfterMs?: number
  /** A call that was given up still lands. Who hands the signal on ends the request with it. */
  readonly ignoresSignal?: boolean
  onChange?(): void
}

export class PretendHost {
  readonly held = new Map<string, HeldAnswer>()
  readonly calls: string[] = []
  readonly #seenKeys = new Set<string>()
  #listed: Readonly<Record<string, string>> = {}

  constructor(private readonly options: PretendHostOptions) {}

  /** Lists what it holds, as a host does when it reads again. */
  relist(): void {
    this.#listed = Object.fromEntries([...this.held].map(([id, { answer }]) => [id, answer]))
    this.options.onChange?.()
  }

  /** A repeated call with the key of one that was taken changes nothing. */
  async #take(call: string, id: string, { key, signal }: WriteOptions, change: () => void): Promise<WriteResult> {
    const { fate, slowMs = 1500, landsAfterMs, ignoresSignal } = this.options
    const becomes = fate?.(call, id) ?? 'taken'
    this.calls.push(`${call} ${id} ${becomes}`)
    const land = () => {
      if (!this.#seenKeys.has(key)) change()
      this.#seenKeys.add(key)
      if (becomes !== 'forgotten') this.relist()
    }
    switch (becomes) {
      case 'slow':
        await new Promise((resolve) => setTimeout(resolve, slowMs))
        break
      case 'refused':
        return { error: { message: 'This answer is not allowed here.' } }
      case 'notGiven':
        return { notGiven: 'Someone else was faster.' }
      case 'dropped':
        throw new TypeError('Failed to fetch')
      case 'silent':
        if (landsAfterMs === undefined) return new Promise(() => undefined)
        await new Promise((resolve) => setTimeout(resolve, landsAfterMs))
        if (signal.aborted && !ignoresSignal) throw signal.reason
        break
      default:
    }
    land()
    if (becomes === 'lost') throw new TypeError('Failed to fetch')
    return undefined
  }

  /** Changes a card once for each key, as a host does that remembers them. */
  #once(key: string | undefined, change: () => void): void {
    if (key !== undefined && this.#seenKeys.has(key)) return
    if (key !== undefined) this.#seenKeys.add(key)
    change()
  }

  answerMany = async (proposals: readonly Proposal[], answer: string, options: ListWriteOptions) => {
    const ids = proposals.map(({ id }) => id)
    const result = await this.#take(`many ${answer}`, ids.join('+'), options, () => {
      for (const id of ids) this.#once(options.keys[id], () => this.held.set(id, { answer, detail: null }))
    })
    return isNotGiven(result) ? { notGiven: ids, message: result.notGiven } : result
  }

  /** Takes several changes of answers in one call, or none of them. */
  change = (changes: readonly ChangeRecord[], options: ListWriteOptions) => {
    const ids = changes.map((change) => ('proposal' in change ? change.proposal?.id : undefined)).join('+')
    return this.#take('change', ids, options, () => {
      for (const change of changes) {
        if (change.kind === 'answer') {
          const { answer, detail } = change
          this.#once(change.key, () => this.held.set(change.proposal.id, { answer, detail }))
        } else if (change.kind === 'takeBack') this.#once(change.key, () => this.held.delete(change.proposal.id))
      }
    })
  }

  source(more: Partial<ProposalSource> = {}): ProposalSource {
    const { proposals, answers } = this.options
    return {
      status: 'ready',
      proposals,
      answers,
      answered: this.#listed,
      answer: ({ id }, answer, detail, options) =>
        this.#take(`answer ${answer}`, id, options, () => this.held.set(id, { answer, detail })),
      takeBack: ({ id }, _answer, options) => this.#take('takeBack', id, options, () => this.held.delete(id)),
      ...more,
    }
  }
}
