/*
 * Draws a canvas's zoom and fit buttons, and offers the same presses as hooks for controls drawn
 * elsewhere. A zoom press is first marked in the moves context and then animated through React
 * Flow. The percentage comes back from the viewport store, so it also follows zooms that didn't
 * start here. Fitting goes through a toggle, which supplies the press, its label and whether the
 * graph counts as fitted.
 */
import { Button } from '@quendal/design-system/control-button'
import { Maximize2Glyph, MinusGlyph, PlusGlyph, Undo2Glyph } from '@quendal/icons/glyphs'
import { Panel, useReactFlow, useViewportStore } from '@xyflow/react'
import { useContext } from 'react'
import { ViewMovesContext } from '../canvas/moves'
import type { FitOptions } from '../fit/fit-options'
import { useFitToggle } from '../fit/fit-toggle'
import { useGraphFit } from '../fit/use-graph-fit'
import { usePhonePane } from './pane'

interface ZoomPanelProps {
  /**
   * Has no effect where `onFit` is given, since that replaces the fit that would read it.
   */
  readonly fitViewOptions?: FitOptions
  /** Fits the graph in its own way. */
  onFit?(): unknown
  /** Leaves the place to whoever draws it. */
  readonly inline?: boolean
}

const ZOOM_MS = 150

/** The zoom presses of a canvas. What they move is the person's move. */
export function useZoomSteps(): { zoomIn(): void; zoomOut(): void; zoomToWhole(): void } {
  const flow = useReactFlow()
  const moves = useContext(ViewMovesContext)
  // Wraps a zoom function as a click handler, so that none of the three can move the view without
  // marking it first.
  const step = (move: (options: { duration: number }) => Promise<boolean>) => () => {
    // Without a value in the context nothing is marked, but the zoom still runs.
    moves?.mark()
    move({ duration: ZOOM_MS })
  }
  // `zoomTo` takes the level before its options, so it needs a wrapper to match the other two.
  // Level 1 is shown as 100%.
  return { zoomIn: step(flow.zoomIn), zoomOut: step(flow.zoomOut), zoomToWhole: step((how) => flow.zoomTo(1, how)) }
}

/** Where `isShown` is false, the component isn't drawn again at each step of a zoom. */
export const useZoomPercent = (isShown = true): string =>
  useViewportStore(({ transform }) => (isShown ? `${Math.round(transform[2] * 100)}%` : ''))

export function useFitPress({ fitViewOptions, onFit }: Pick<ZoomPanelProps, 'fitViewOptions' | 'onFit'>) {
  const fitGraph = useGraphFit()
  // Whatever `onFit` returns is handed on to the toggle, as the result of the canvas's own fit is.
  return useFitToggle(() => (onFit ? onFit() : fitGraph(fitViewOptions)))
}

export const FitIcon = ({ fitted }: { readonly fitted: boolean }) =>
  fitted ? <Undo2Glyph size={16} /> : <Maximize2Glyph size={16} />

export function ZoomPanel({ inline = false, ...fitting }: ZoomPanelProps) {
  const { zoomIn, zoomOut, zoomToWhole } = useZoomSteps()
  // Rounded to whole percents: a zoom of 0.754 reads 75%.
  const percent = useZoomPercent()
  const isPhone = usePhonePane()
  const { press, fitted, label } = useFitPress(fitting)
  const group = (
    // biome-ignore lint/a11y/useSemanticElements: The buttons are no form's fields.
    <div
      role="group"
      aria-label="Zoom"
      className="nopan flex items-center gap-1 rounded-lg border bg-card p-1 shadow-sm"
      data-graph-zoom
      data-no-pan
    >
      <Button
        variant="quiet"
        placement="toolbar"
        icon={<MinusGlyph size={16} />}
        title="Zoom out"
        aria-label="Zoom out"
        onClick={zoomOut}
      />
      {!isPhone && (
        <Button
          variant="quiet"
          placement="toolbar"
          className="w-16 tabular-nums"
          title="Zoom to 100%"
          onClick={zoomToWhole}
        >
          {percent}
        </Button>
      )}
      <Button
        variant="quiet"
        placement="toolbar"
        icon={<PlusGlyph size={16} />}
        title="Zoom in"
        aria-label="Zoom in"
        onClick={zoomIn}
      />
      <span aria-hidden className="h-5 w-px bg-border" />
      <Button
        variant="quiet"
        placement="toolbar"
        icon={<FitIcon fitted={fitted} />}
        title={label}
        aria-label={label}
        pressed={fitted}
        onClick={press}
      />
    </div>
  )
  // `Panel` pins the group to the canvas's corner; inline, the parent's layout places it.
  return inline ? group : <Panel position="bottom-left">{group}</Panel>
}
