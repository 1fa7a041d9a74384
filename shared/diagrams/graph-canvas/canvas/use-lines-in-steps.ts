/*
 * Decides which of a canvas's lines are drawn in this render. Lines not drawn before are
 * "missing"; a timer moves a batch of them into the painted set, and that state change leads to
 * the next batch. A small addition skips the steps and is drawn at once.
 */
import type { Edge } from '@xyflow/react'
import { useEffect, useMemo, useState } from 'react'
import type { CanvasLive } from './live'
import { LINES_AT_ONCE } from './settings'

const NONE: readonly Edge[] = []
const NO_IDS: ReadonlySet<string> = new Set()

/**
 * The lines that are drawn by now. Of many, those in view come first; each paint brings a few more. What has been drawn
 * once needs no steps again.
 */
export function useLinesInSteps(edges: readonly Edge[], isWaiting: boolean, live: CanvasLive): Edge[] {
  const [{ painted, isUnderWay }, setSteps] = useState({ painted: NO_IDS, isUnderWay: false })
  // Ids stay in the painted set, so a line that leaves and comes back isn't missing again.
  const missing = useMemo(
    () => (isWaiting ? NONE : edges.filter(({ id }) => !painted.has(id))),
    [edges, painted, isWaiting],
  )
  useEffect(() => {
    if (missing.length === 0) return
    const timer = setTimeout(() => {
      // The view is read anew for each batch, so a person who pans in between gets the lines there
      // first.
      const isSeen = linesInView(live)
      const next = [...missing.filter(isSeen), ...missing.filter((edge) => !isSeen(edge))].slice(0, LINES_AT_ONCE)
      setSteps((last) => ({
        painted: new Set([...last.painted, ...next.map(({ id }) => id)]),
        isUnderWay: next.length < missing.length,
      }))
    })
    return () => clearTimeout(timer)
  }, [missing, live])
  // With a limit of 100, 250 lines show as 0, 100, 200, then 250. The last 50 are under the limit,
  // but isUnderWay still holds them back until their own step.
  const steps = isUnderWay || missing.length > LINES_AT_ONCE ? painted : undefined
  return useMemo(() => {
    if (isWaiting) return []
    return steps ? edges.filter(({ id }) => steps.has(id)) : [...edges]
  }, [edges, steps, isWaiting])
}

/** Whether the straight way between the line's boxes touches what the canvas shows. */
function linesInView({ flow, element }: CanvasLive): (edge: Edge) => boolean {
  if (!flow || !element) return () => true
  const { x, y, zoom } = flow.getViewport()
  // Window pixels become canvas units: x = -200 at zoom 0.5 puts the left edge at 400.
  const [left, top] = [-x / zoom, -y / zoom]
  const [right, bottom] = [left + element.clientWidth / zoom, top + element.clientHeight / zoom]
  return ({ source, target }) => {
    const [from, to] = [flow.getInternalNode(source), flow.getInternalNode(target)]
    // Such a line isn't dropped, it only comes after those in view.
    if (!from || !to) return false
    const [one, other] = [from.internals.positionAbsolute, to.internals.positionAbsolute]
    const size = from.measured
    return (
      Math.min(one.x, other.x) <= right &&
      Math.max(one.x, other.x) + (size.width ?? 0) >= left &&
      Math.min(one.y, other.y) <= bottom &&
      Math.max(one.y, other.y) + (size.height ?? 0) >= top
    )
  }
}
