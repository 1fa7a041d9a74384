// Which tiles are selected, and what becomes of them.
import { buzz } from '@quendal/design-system/deck-hand'
import { stepOfOps } from '@quendal/design-system/deck-rules/operations'
import { useEscapeLayer } from '@quendal/design-system/layers'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { useEffect, useRef, useState } from 'react'
import { useCompletion } from '../use-completion'
import type { ProposalDeckProps, SideName } from './props'
import { ALL, NONE, tilesOf, toggled, withoutAnswered } from './selection'
import { useTilesDrag } from './use-tiles-drag'

const LEAVE_MS = 360

export function useTiles(props: ProposalDeckProps) {
  const { controller, view, sides } = props
  const root = useRef<HTMLDivElement>(null)
  const [selection, setSelection] = useState(props.startAll ? ALL : NONE)
  /** What the open question is about. */
  const [asked, setAsked] = useState<{ ids: readonly string[]; side: SideName } | null>(null)
  const [leaving, setLeaving] = useState<{ ids: ReadonlySet<string>; side: SideName } | null>(null)
  useEffect(() => {
    if (!leaving) return
    const timer = setTimeout(() => setLeaving(null), LEAVE_MS)
    return () => clearTimeout(timer)
  }, [leaving])

  const tiles = tilesOf(view, selection, leaving?.ids)
  const { selected, isAll, isDone } = tiles
  useCompletion(view, view.status === 'ready' && isDone, props.onComplete)

  function ask(side: SideName): void {
    if (!sides[side] || selected.length === 0) return
    buzz(8)
    setAsked({ ids: selected.map(({ id }) => id), side })
  }
  function closeQuestion(): void {
    setAsked(null)
    root.current?.focus({ preventScroll: true })
  }
  function confirm(): void {
    const side = asked && sides[asked.side]
    if (!side) return
    const ids = new Set(asked.ids)
    const ops = asked.ids.map((itemId) => ({ kind: 'answer', itemId, answer: side.answer.id }) as const)
    const step = stepOfOps(view.state, ops, () => undefined, asked.side)
    void controller.commit({ ...step, ...(side.answer.final && { final: true }) })
    if (!prefersReducedMotion()) setLeaving({ ids, side: asked.side })
    setSelection(withoutAnswered(selection, ids))
    closeQuestion()
  }

  const selectNone = () => setSelection(NONE)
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
    toggle: (id: string) => setSelection(toggled(selection, id)),
  }
}

export type Tiles = ReturnType<typeof useTiles>
