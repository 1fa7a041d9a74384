// Where one step back or on leads. It knows no page: the deck goes there, or says why not.
import type { SequenceStep } from '@quendal/design-system/deck-rules/steps'
import type { RunNow } from './shared-run'

type StepAside =
  | { readonly leads: 'nowhere' }
  | { readonly leads: 'to-a-stop'; readonly stop: SequenceStep }
  /** A card that is studied is graded before the next one comes, and turned before it is graded. */
  | { readonly leads: 'to-its-back' }
  | { readonly leads: 'to-its-grades' }
  /** The last card was seen by one who only looks through them; from there a step back shows it again. */
  | { readonly leads: 'past-the-last' }
  | { readonly leads: 'back-to-the-last' }

export interface Standing extends Pick<RunNow, 'walk' | 'index' | 'mustTurn' | 'grades'> {
  readonly props: Pick<RunNow['props'], 'study' | 'browse'>
  readonly state: Pick<RunNow['state'], 'looksThrough' | 'endOfSet'>
  readonly isAnswered: boolean
}

export function stepAside(by: 1 | -1, standing: Standing): StepAside {
  const { props, state, walk, index, mustTurn, grades, isAnswered } = standing
  if (by === 1 && props.study && !props.browse?.free && !state.looksThrough && grades && !isAnswered) {
    return { leads: mustTurn ? 'to-its-back' : 'to-its-grades' }
  }
  if (state.endOfSet) return { leads: by === 1 ? 'nowhere' : 'back-to-the-last' }

  const stop = walk.steps[index + by]
  const canEnd = () => !state.looksThrough && walk.steps.slice(0, -1).every(walk.isDone)
  if (stop && (stop.kind !== 'end' || canEnd())) return { leads: 'to-a-stop', stop }
  return { leads: state.looksThrough && by === 1 ? 'past-the-last' : 'nowhere' }
}
