// One run through a deck's cards. All that the pointer, the keys and the buttons do goes through here: what they do lies
// in the files beside, a subject each.
import { edgeOfAnswer } from '@quendal/design-system/deck-rules/answers'
import type { DeckRules } from '@quendal/design-system/deck-rules/records'
import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { SwipeDeckProps } from '../props'
import { cardInFront } from './card-in-front'
import { walkOf } from './deck-position'
import { runActs } from './run-acts'
import { createRunParts } from './run-parts'
import { AT_START } from './run-state'
import type { RunNow, SharedRun } from './shared-run'
import { useRefusedCards } from './use-refused-cards'

export function useDeckRun(props: SwipeDeckProps) {
  const { controller, view, labels, browse, pickOne, laterReturns } = props
  const [state, setState] = useState(AT_START)
  const [parts] = useState(createRunParts)
  const rules = useMemo((): DeckRules => ({ ...view.rules, pickOne }), [view.rules, pickOne])
  const walk = useMemo(
    () => walkOf(view, rules, { laterReturns, again: state.again }),
    [view, rules, laterReturns, state.again],
  )
  const front = cardInFront({ props, view, walk, state, seenBacks: parts.seenBacks })
  const now: RunNow = { props, state, rules, walk, ...front }
  const latest = useRef(now)
  useLayoutEffect(() => {
    latest.current = now
  })

  const [run] = useState(
    (): SharedRun => ({
      controller,
      parts,
      latest,
      change: setState,
      patch: (change) => setState((before) => ({ ...before, ...change })),
      changeAtOnce(next) {
        setState(next)
        latest.current = { ...latest.current, state: next(latest.current.state) }
      },
    }),
  )
  const [acts] = useState(() => runActs(run))
  useRefusedCards(props, run, acts.say)

  const { entry, item } = front
  // The control that was pressed went with its card, or with its screen.
  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever these draw anew may have had the keyboard.
  useLayoutEffect(() => {
    if (parts.hadKeyboard && !focusedElement()) focusInPlace(parts.layer.current)
  }, [entry?.id, state.serial, state.reviews, state.looksThrough, parts])

  // An answer whose card still flies is given all the same when the deck closes.
  useEffect(
    () => () => {
      parts.finishFlight?.()
      clearTimeout(parts.pressHint)
      clearTimeout(parts.wordTap)
    },
    [parts],
  )

  const suggestedEdge = item ? edgeOfAnswer(item.answers, item.suggested) : undefined
  return { ...now, ...acts, labels, browse, view, controller, parts, suggestedEdge }
}

export type DeckRun = ReturnType<typeof useDeckRun>
