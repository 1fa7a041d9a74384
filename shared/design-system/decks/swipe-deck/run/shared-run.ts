// What the pieces of a run share: the last drawing, the deck's elements, and how to change what is drawn next.
import type { DeckController } from '@quendal/design-system/deck-answers/deck-controller'
import type { DeckRules } from '@quendal/design-system/deck-rules/records'
import type { RefObject } from 'react'
import type { SwipeDeckProps } from '../props'
import type { Front } from './card-in-front'
import { type Walk, walkOf } from './deck-position'
import type { RunParts } from './run-parts'
import type { RunState } from './run-state'

/** The run as it is drawn. */
export interface RunNow extends Front {
  readonly props: SwipeDeckProps
  readonly state: RunState
  readonly rules: DeckRules
  readonly walk: Walk
}

export interface SharedRun {
  readonly controller: DeckController
  readonly parts: RunParts
  readonly latest: RefObject<RunNow>
  change(next: (before: RunState) => RunState): void
  patch(change: Partial<RunState>): void
  /** For a change that the code right after it has to see, before the next drawing. */
  changeAtOnce(next: (before: RunState) => RunState): void
}

/** What has been answered since the last drawing counts too. */
export function walkNow({ controller, latest }: SharedRun): Walk {
  const { props, rules, state } = latest.current
  return walkOf(controller.read(), rules, { laterReturns: props.laterReturns, again: state.again })
}
