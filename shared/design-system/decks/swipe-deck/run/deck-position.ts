// Which stop of the walk a deck stands on, and which comes next.
import type { DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import type { DeckRules } from '@quendal/design-system/deck-rules/records'
import { deckSteps, type SequenceStep, stepDone } from '@quendal/design-system/deck-rules/steps'

const NONE: ReadonlySet<string> = new Set()

export interface Walk {
  readonly steps: readonly SequenceStep[]
  isDone(step: SequenceStep): boolean
}

interface WalkOptions {
  /** Cards for later come round until they are answered; else they wait until the end. */
  readonly laterReturns?: boolean
  /** The cards that are asked again although they are answered. */
  readonly again: ReadonlySet<string>
}

export function walkOf(view: DeckView, rules: DeckRules, { laterReturns, again }: WalkOptions): Walk {
  const { state, setAside } = view
  const away = laterReturns ? NONE : setAside
  return {
    steps: deckSteps(view.items, state, rules),
    isDone: (step) => stepDone(step, state, away) && !(step.kind === 'card' && again.has(step.item.id)),
  }
}

/** The next open stop after that place, and from the start when there is none; at last the end. */
export function nextOpen({ steps, isDone }: Walk, after: number): SequenceStep | undefined {
  const isOpenCard = (step: SequenceStep) => step.kind !== 'end' && !isDone(step)
  return steps.slice(after + 1).find(isOpenCard) ?? steps.find((step) => !isDone(step))
}

/** Where the person has gone, else the card that was touched, else the first open stop. */
export function placeIn({ steps, isDone }: Walk, browseAt: string | null, touched: string | null): number {
  const browsed = browseAt === null ? -1 : steps.findIndex(({ id }) => id === browseAt)
  // A card that arrived since goes before the end.
  const isPast = steps[browsed]?.kind === 'end' && steps.some((step) => step.kind !== 'end' && !isDone(step))
  if (browsed >= 0 && !isPast) return browsed
  const held = touched === null ? -1 : steps.findIndex((step) => step.id === touched && !isDone(step))
  return held >= 0 ? held : steps.findIndex((step) => !isDone(step))
}
