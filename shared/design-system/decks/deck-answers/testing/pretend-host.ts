// A host for decks that can be slow, silent, forgetful or refusing.
import type { AnswerDetail, Choice, Proposal } from '@quendal/design-system/deck-rules/records'
import type { ProposalSource, WriteOptions, WriteResult } from '../source'

/**
 * What becomes of one call. "lost": taken, but the response is lost. "dropped": never arrives. "silent": nothing comes
 * back, and it may land late. "refused": a clear no. "forgotten": taken, but listed only later.
 */
export type Fate = 'taken' | 'slow' | 'lost' | 'dropped' | 'silent' | 'refused' | 'notGiven' | 'forgotten'

export interface HeldAnswer {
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
  onChange?(): void
}

export class PretendHost {
  readonly held = new Map<string, HeldAnswer>()
  readonly calls: string[] = []
  private readonly seenKeys = new Set<string>()
  private listed: Readonly<Record<string, string>> = {}

  constructor(private readonly options: PretendHostOptions) {}

  /** Lists what it holds, as a host does when it reads again. */
  relist(): void {
    this.listed = Object.fromEntries([...this.held].map(([id, { answer }]) => [id, answer]))
    this.options.onChange?.()
  }

  /** A repeated call with the key of one that was taken changes nothing. */
  private async take(
    call: string,
    id: string,
    { key, signal }: WriteOptions,
    change: () => void,
  ): Promise<WriteResult> {
    const { fate, slowMs = 1500, landsAfterMs } = this.options
    const becomes = fate?.(call, id) ?? 'taken'
    this.calls.push(`${call} ${id} ${becomes}`)
    const land = () => {
      if (!this.seenKeys.has(key)) change()
      this.seenKeys.add(key)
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
        // Who hands the signal on ends the request with it.
        if (signal.aborted) throw signal.reason
        break
      default:
    }
    land()
    if (becomes === 'lost') throw new TypeError('Failed to fetch')
    return undefined
  }

  source(more: Partial<ProposalSource> = {}): ProposalSource {
    const { proposals, answers } = this.options
    return {
      status: 'ready',
      proposals,
      answers,
      answered: this.listed,
      answer: ({ id }, answer, detail, options) =>
        this.take(`answer ${answer}`, id, options, () => this.held.set(id, { answer, detail })),
      takeBack: ({ id }, _answer, options) => this.take('takeBack', id, options, () => this.held.delete(id)),
      ...more,
    }
  }
}
