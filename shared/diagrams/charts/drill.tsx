import { ACTION_LOCK_MAX_MS } from '@quendal/design-system/press/phases'
import { runReported } from '@quendal/design-system/press/run-reported'
import { type KeyboardEvent, type MouseEvent, type ReactNode, type RefObject, useRef } from 'react'
import { type PlotArea, useActiveTooltipDataPoints, usePlotArea } from 'recharts'
import type { DrawnChart } from './drawn-chart'

/** Tells what a press or a key on the chart has met. */
export interface DrillState {
  plot?: PlotArea
  /** The library's row that the tooltip shows. */
  row?: unknown
}

interface DrillKeysProps {
  onOpen: ((row: unknown) => void) | null
  children: (probe: ReactNode) => ReactNode
}

/** Notes where the bars lie and which row the tooltip shows. Only a component inside the chart can read that. */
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
export const isDrillKey = ({ key, repeat }: KeyboardEvent): boolean => key === 'Enter' && !repeat

/** Around a chart: Enter opens the row that the arrow keys have reached. The probe belongs inside the chart. */
export function DrillKeys({ onOpen, children }: DrillKeysProps) {
  const state = useRef<DrillState>({})
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the chart inside takes the keyboard; this hears its keys.
    <div onKeyDown={(event) => isDrillKey(event) && onOpen?.(state.current.row)}>
      {children(<DrillProbe state={state} />)}
    </div>
  )
}

/** A bar can't show that it is at work, as a button does. So nothing else opens until it is done, and failures are told. */
export function useDrill(onDrill: DrawnChart['onDrill']): DrawnChart['onDrill'] {
  const isOpening = useRef(false)
  if (!onDrill) return null
  return (point, seriesKey) => {
    if (isOpening.current) return
    isOpening.current = true
    const end = () => {
      clearTimeout(longest)
      isOpening.current = false
    }
    const longest = setTimeout(end, ACTION_LOCK_MAX_MS)
    runReported(async () => onDrill(point, seriesKey)).then(end, end)
  }
}
