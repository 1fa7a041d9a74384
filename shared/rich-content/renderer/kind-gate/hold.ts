// While an answer arrives, a block's text can look like one thing and then like another for a moment. What is shown is
// held until the text has clearly become something else. React may draw twice or throw a draw away, so a step depends on
// nothing but what it is given.

/** How far a decision has brought the block: a loader is 1, the view of a half value 2. */
export type Stage = 0 | 1 | 2

export interface Holdable {
  readonly stage: Stage
  /** The text that it was made from. */
  readonly content: string
  /** The block has turned out to hold no value of a kind. */
  readonly notKind?: boolean
}

export interface HoldState<Decision extends Holdable> {
  /** Views below start afresh with each. */
  readonly generation: number
  readonly held?: Decision
  readonly lastContent: string
  /** How often the text has changed while the newest decision was another one. */
  readonly disagreements: number
  readonly disagreesSince?: number | undefined
}

export const NOTHING_HELD: HoldState<never> = { generation: 0, lastContent: '', disagreements: 0 }

const MOST_DISAGREEMENTS = 120
const LONGEST_DISAGREEMENT_MS = 8000

interface Moment {
  /** The block doesn't change any more. */
  readonly settled: boolean
  readonly messageEnded: boolean
  /** In milliseconds, by a clock that stands while the computer sleeps. */
  readonly now: number
}

/**
 * Answers what is held from now on, which is also what is to be drawn. It is the given state itself when nothing has
 * changed, so that asking again with the answer ends there.
 */
export function holdStep<Decision extends Holdable>(
  state: HoldState<Decision>,
  decision: Decision,
  { settled, messageEnded, now }: Moment,
): HoldState<Decision> & { readonly held: Decision } {
  const { generation, held, lastContent } = state
  const { content } = decision
  const next = (change: Partial<HoldState<Decision>> & { readonly held: Decision }) => {
    const after = { ...state, ...change }
    const isSame = (Object.keys(after) as (keyof typeof after)[]).every((key) => after[key] === state[key])
    return isSame ? (state as typeof after) : after
  }
  const take = (inGeneration = generation) =>
    next({
      generation: inGeneration,
      held: decision,
      lastContent: content,
      disagreements: 0,
      disagreesSince: undefined,
    })

  if (!held) return take()
  if (!messageEnded && content.trim() === '' && held.content.trim() !== '') return next({ held, lastContent: content })
  if (settled) return take()
  if (!content.startsWith(held.content)) return take(generation + 1)
  if (decision.stage >= held.stage || (held.stage === 1 && decision.notKind)) return take()

  const disagreements = state.disagreements + (content === lastContent ? 0 : 1)
  const disagreesSince = state.disagreesSince ?? now
  const isLasting = disagreements >= MOST_DISAGREEMENTS && now - disagreesSince >= LONGEST_DISAGREEMENT_MS
  return isLasting ? take() : next({ held, lastContent: content, disagreements, disagreesSince })
}
