// What the host did not take. It stays until the host has it, or the person decides anew.
import { opKey } from '@quendal/design-system/deck-rules/operations'
import type { DeckOp, DeckStep } from '@quendal/design-system/deck-rules/records'
import { errorSentenceOf } from '@quendal/kit/error-sentences'
import { fieldOf } from '@quendal/kit/unknown-value'
import { isAnswer } from './pending-writes'
import { PartlySavedError } from './proposal-writes'

const FALLBACK_SENTENCE = 'Something went wrong. Try again.'

/** One change that the host did not take. */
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

export type RefusalReason = Pick<Refusal, 'sentence' | 'cause' | 'guidance' | 'notGiven' | 'dismissed'>

interface RefusedWrite {
  readonly ops: readonly DeckOp[]
  readonly step: DeckStep
  readonly isUndo: boolean
  /** What was decided anew since it was sent, and must not come back. */
  readonly newer: ReadonlySet<string>
}

export const itemIdOf = (op: DeckOp): string | null => (op.kind === 'answer' || op.kind === 'parts' ? op.itemId : null)

/** What stopped a write, also when it had saved a part. */
export const causeOf = (error: unknown): unknown => (error instanceof PartlySavedError ? error.cause : error)

export const sentenceOf = (error: unknown): string => errorSentenceOf(causeOf(error)) ?? FALLBACK_SENTENCE

/** What an error of the host says to the person. */
export const reasonOf = (error: unknown): RefusalReason => ({
  sentence: sentenceOf(error),
  cause: causeOf(error),
  guidance: fieldOf(error, 'guidance') === true,
  notGiven: false,
  dismissed: fieldOf(error, 'handled') === true,
})

/** The host has not given the answer on, and says why. */
export const notGivenReason = (sentence: string): RefusalReason => ({
  sentence,
  cause: undefined,
  guidance: false,
  notGiven: true,
  dismissed: false,
})

/** The refusals by what was changed, so that a newer one replaces an older one. */
export class Refusals {
  readonly #byKey = new Map<string, Refusal>()
  /** What a deck that was opened later has decided anew. */
  readonly #overtaken = new Set<string>()

  get all(): ReadonlyMap<string, Refusal> {
    return this.#byKey
  }

  ofCard = (itemId: string | null): Refusal | undefined =>
    [...this.#byKey.values()].find((refusal) => refusal.itemId === itemId)

  ofOp = (op: DeckOp): Refusal | undefined => this.#byKey.get(opKey(op))

  forget = (op: DeckOp): boolean => this.#byKey.delete(opKey(op))

  /** Answers whether it still stood. */
  dismiss(refusal: Refusal): boolean {
    const key = opKey(refusal.op)
    if (this.#byKey.get(key) !== refusal) return false
    this.#byKey.set(key, { ...refusal, dismissed: true })
    return true
  }

  overtake = (op: DeckOp): unknown => this.#overtaken.add(opKey(op))

  /** The person has decided anew here, which counts again. */
  decideAnew(ops: readonly DeckOp[]): void {
    for (const op of ops) {
      this.#byKey.delete(opKey(op))
      this.#overtaken.delete(opKey(op))
    }
  }

  /** Notes what of a write was refused, and answers it. */
  note({ ops, step, isUndo, newer }: RefusedWrite, isRefused: (op: DeckOp) => boolean, why: RefusalReason): Refusal[] {
    return ops.flatMap((op) => {
      const key = opKey(op)
      if (!isRefused(op) || newer.has(key) || this.#overtaken.has(key)) return []
      const refusal: Refusal = { op, itemId: itemIdOf(op), step, isUndo, ...why }
      this.#byKey.set(key, refusal)
      return refusal
    })
  }

  /** The part of a step that the host refused to undo, without what was decided anew since. */
  undonePart(step: DeckStep): DeckStep | undefined {
    const isRefused = (op: DeckOp) => {
      const refusal = this.ofOp(op)
      return refusal?.isUndo === true && refusal.step === step
    }
    if (step.inverse.every(isRefused)) return step
    const inverse = step.inverse.filter(isRefused)
    return inverse.length > 0 ? { ...step, ops: step.ops.filter(isRefused), inverse } : undefined
  }

  /** The refused undo of a step now stands for this part of it. */
  narrowUndo(step: DeckStep, left: DeckStep): void {
    for (const [key, refusal] of this.#byKey) {
      if (refusal.isUndo && refusal.step === step) this.#byKey.set(key, { ...refusal, step: left })
    }
  }
}

/** Whether the host has refused the change. Without a list of cards it has refused all. */
export const refusedBy =
  (refused: readonly string[] | undefined, unsaved?: readonly DeckOp[]) =>
  (op: DeckOp): boolean =>
    unsaved?.includes(op) || !refused || (isAnswer(op) && refused.includes(op.itemId))
