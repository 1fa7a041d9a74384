import type { KeyboardEvent, MouseEvent, RefObject } from 'react'
import { type PlotArea, useActiveTooltipDataPoints, usePlotArea } from 'recharts'

/** What a press or a key on the chart is read from. */
export interface DrillState {
  plot?: PlotArea
  /** The library's row that the tooltip shows. */
  row?: unknown
}

/** Stands inside the chart, which alone knows where its bars are. */
export function DrillProbe({ state }: { state: RefObject<DrillState> }) {
  const [plot, rows] = [usePlotArea(), useActiveTooltipDataPoints()]
  state.current = { plot, row: rows?.[0] }
  return null
}

/** Which of the categories was pressed, anywhere in its band; nothing beside the plot. */
export function pressedIndex(
  { currentTarget, clientX, clientY }: Pick<MouseEvent, 'currentTarget' | 'clientX' | 'clientY'>,
  plot: PlotArea | undefined,
  count: number,
  isSideways: boolean,
): number | undefined {
  const surface = currentTarget.querySelector('.recharts-surface')
  if (!surface || !plot) return undefined
  const box = surface.getBoundingClientRect()
  const scale = box.width / Number(surface.getAttribute('width')) || 1
  const offset = isSideways ? (clientY - box.top) / scale - plot.y : (clientX - box.left) / scale - plot.x
  const index = Math.floor((offset / (isSideways ? plot.height : plot.width)) * count)
  return index >= 0 && index < count ? index : undefined
}

/** Enter opens what the arrow keys have reached. The library itself only shows and hides the tooltip by it. */
export const isDrillKey = ({ key }: KeyboardEvent): boolean => key === 'Enter'
