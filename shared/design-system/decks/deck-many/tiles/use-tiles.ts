// Which tiles are selected, and what becomes of them.
import { buzz } from '@quendal/design-system/deck-hand'
import { stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { DECK_TEXTS, fillIn, quotedCard, wordsOn } from '@quendal/design-system/deck-rules/texts'
import { useEscapeLayer } from '@quendal/design-system/layers'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { toast } from '@quendal/kit/notify'
import { useEffect, useRef, useState } from 'react'
import { useCompletion } from '../use-completion'
import type { ProposalDeckProps, SideName } from './props'
import { ALL, NONE, nameOf, tilesOf, toggled, withoutAnswered } from './selection'
import { useTilesDrag } from './use-tiles-drag'

/**
 * How long answered tiles stay drawn while they move out, in milliseconds.
 */
const LEAVE_MS = 360

/**
 * Holds the selection, the open question and the tiles that are leaving. An answer goes from
 * `ask`, which freezes the selected items, to `confirm`, which compares them with the current view
 * before it commits.
 */
export function useTiles(props: ProposalDeckProps) {
  const { controller, view, sides } = props
  const root = useRef<HTMLDivElement>(null)
  const [selection, setSelection] = useState(props.startAll ? ALL : NONE)
  /** What the open question is about, as it stood there then. */
  const [asked, setAsked] = useState<{ items: readonly DeckItem[]; side: SideName } | null>(null)
  const [leaving, setLeaving] = useState<{ ids: ReadonlySet<string>; side: SideName } | null>(null)
  // A second answer within the 360 ms clears the first timer, so the newer tiles get their full
  // time.
  useEffect(() => {
    if (!leaving) return
    const timer = setTimeout(() => setLeaving(null), LEAVE_MS)
    return () => clearTimeout(timer)
  }, [leaving])

  const tiles = tilesOf(view, selection, leaving?.ids)
  const { selected, isAll, isDone } = tiles
  useCompletion(view, view.status === 'ready' && isDone, props.onComplete)

  function ask(side: SideName): void {
    // Drags, keys and buttons all come through here, so a missing side or an empty selection is
    // stopped once for all of them.
    if (!sides[side] || selected.length === 0) return
    buzz(8)
    setAsked({ items: selected, side })
  }
  function closeQuestion(): void {
    setAsked(null)
    root.current?.focus({ preventScroll: true })
  }
  function confirm(): void {
    const side = asked && sides[asked.side]
    if (!side) return
    // The question closes even if nothing is left to commit. `asked` still holds its value below,
    // as the state changes only with the next render.
    closeQuestion()
    // Somebody else may have answered some of them since, or changed them: a yes to "Refund €50" is none to €5,000.
    const before = new Map(asked.items.map((item) => [item.id, wordsOn(item)]))
    // Say a, b and c were asked about, a has since been answered and b reworded: a drops out
    // silently, the toast names b, and only c is answered.
    const open = tiles.open.filter(({ id }) => before.has(id))
    const isAsAsked = (item: DeckItem) => before.get(item.id) === wordsOn(item)
    const changed = open.filter((item) => !isAsAsked(item)).map((item) => quotedCard(nameOf(item)))
    if (changed.length > 0) toast.guidance(fillIn(DECK_TEXTS.changedElsewhere, { card: changed.join(', ') }))

    const ids = new Set(open.filter(isAsAsked).map(({ id }) => id))
    if (ids.size === 0) return
    const ops = Array.from(ids, (itemId) => ({ kind: 'answer', itemId, answer: side.answer.id }) as const)
    const step = stepOfOps(view.state, ops, () => undefined, asked.side)
    void controller.commit({ ...step, ...(side.answer.final && { final: true }) })
    // With reduced motion no tile is marked as leaving, so an answered one goes at once.
    if (!prefersReducedMotion()) setLeaving({ ids, side: asked.side })
    // Reworded items stay selected and can be asked about again with their new words.
    setSelection(withoutAnswered(selection, ids))
  }

  const selectNone = () => setSelection(NONE)
  // While a question is open, Escape belongs to the sheet. With focus scope, clearing by Escape is
  // left to `useTileKeys`.
  useEscapeLayer(!asked && selected.length > 0 && props.keyScope === 'page', selectNone)
  return {
    ...tiles,
    ...useTilesDrag({ root, sides, isOff: selected.length === 0, ask }),
    root,
    asked,
    leavesTo: leaving?.side,
    ask,
    closeQuestion,
    confirm,
    selectNone,
    /** All, or none where all are selected. */
    selectAll: () => setSelection(isAll ? NONE : ALL),
    // With all selected, this names the exception: toggling b leaves all but b.
    toggle: (id: string) => setSelection(toggled(selection, id)),
  }
}

export type Tiles = ReturnType<typeof useTiles>
