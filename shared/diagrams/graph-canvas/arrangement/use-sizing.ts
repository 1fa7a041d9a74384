/*
 * Settles how much boxes show, sizes them to match, and keeps moved places under a key made from
 * arrangement and density. A density in the options wins, then the chosen one, then openDensity;
 * failing these, one is worked out from names, the median card and the frame. The measured cards
 * feed that decision, so box moves are set up first and their callbacks read the outcome later
 * through a ref.
 */
import { useLayoutEffect, useMemo, useRef } from 'react'
import type { NodeDensity } from '../names/density'
import type { MeasuredFrame } from '../view/frame'
import type { GraphArrangementOptions } from './arrangement'
import type { RecordChange } from './changes'
import { placing } from './changes'
import { placesKey } from './read-record'
import { automaticDensity, type BoxFacts, medianCard, namesOf, type Sizing, sizingFor } from './sizes'
import { type BoxMoves, useBoxMoves } from './use-box-moves'

interface SizingOf {
  readonly options: GraphArrangementOptions
  readonly arrangement: string
  readonly chosen: NodeDensity | undefined
  readonly frame: MeasuredFrame | undefined
  change(change: RecordChange): void
}

/** How boxes are shown, and so how large they are; and what the canvas says of them. */
export function useSizing({ options, arrangement, chosen, frame, change }: SizingOf): {
  readonly density: NodeDensity
  readonly sizing: Sizing
  readonly moves: BoxMoves
  /** Under which places are kept. */
  readonly keptUnder: string
} {
  const { nodes, nameOf, sizeOf, frameOf, uniformChips = false } = options
  const shown = useRef({ density: 'cards' as NodeDensity, keptUnder: '' })
  const moves = useBoxMoves({
    isShowingCards: () => shown.current.density === 'cards',
    onNodesChange: options.onNodesChange,
    onPlaced: (places) => change(placing(shown.current.keptUnder, places)),
  })
  const facts: BoxFacts = { measured: moves.cards, sizeOf, nameOf }
  const decided = options.density ?? chosen ?? options.openDensity
  // biome-ignore lint/correctness/useExhaustiveDependencies: Functions that the host makes anew change nothing.
  const automatic = useMemo(() => {
    // Where the host gives frameOf, cards stand in until there is a frame to judge by.
    if (decided || !nameOf || (frameOf && !frame)) return 'cards'
    return automaticDensity(namesOf(nodes, facts), medianCard(nodes, facts), frame)
  }, [decided, nodes, moves.cards, frame])
  // Without nameOf, chosen and openDensity are passed over, and cards are shown.
  const density = options.density ?? (nameOf ? (decided ?? automatic) : 'cards')
  const keptUnder = placesKey(arrangement, density)
  // Runs after each commit, so that places go under the key of what is on screen.
  useLayoutEffect(() => {
    shown.current = { density, keptUnder }
  })
  return { density, sizing: sizingFor(nodes, density, uniformChips, facts), moves, keptUnder }
}
