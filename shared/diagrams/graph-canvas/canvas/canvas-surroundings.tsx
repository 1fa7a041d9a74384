/*
 * Hands the state of one canvas down to its children through nested contexts, so that boxes and
 * lines needn't get it as props. Each value comes straight from a prop and none from another
 * context here, so the order of nesting carries no meaning.
 */
import type { ReactNode } from 'react'
import { CanvasStoreContext } from '../edit-marks/marks'
import type { FoldControls } from '../folds/fold-controls'
import { type EdgeLabelLayout, EdgeLabelLayoutContext } from '../lines/edge-label-layout'
import { ArrowheadsContext } from '../lines/line-arrival'
import type { NodeDensity } from '../names/density'
import type { CanvasLive } from './live'
import { type ViewMoves, ViewMovesContext } from './moves'
import { DensityContext, FoldableContext, FoldControlsContext, SelfLinkedContext } from './surroundings'

/**
 * React draws the readers of a context again when its value is another object. Sets and controls
 * should therefore stay the same objects while their content does, or each render of the canvas
 * reaches all their readers.
 */
interface CanvasSurroundingsProps {
  /**
   * Goes into CanvasStoreContext, whose name differs from that of the prop.
   */
  readonly live: CanvasLive
  readonly moves: ViewMoves
  readonly density: NodeDensity
  readonly foldable: ReadonlySet<string>
  readonly foldControls: FoldControls
  readonly arrowheads: ReadonlySet<string>
  readonly labelLayout: EdgeLabelLayout
  readonly selfLinked: ReadonlySet<string>
  readonly children: ReactNode
}

/** Provides the contexts that boxes, lines and tools of a canvas read. */
export const CanvasSurroundings = ({
  live,
  moves,
  density,
  foldable,
  foldControls,
  arrowheads,
  labelLayout,
  selfLinked,
  children,
}: CanvasSurroundingsProps) => (
  <CanvasStoreContext value={live}>
    <ViewMovesContext value={moves}>
      <DensityContext value={density}>
        <FoldableContext value={foldable}>
          <ArrowheadsContext value={arrowheads}>
            <FoldControlsContext value={foldControls}>
              <EdgeLabelLayoutContext value={labelLayout}>
                <SelfLinkedContext value={selfLinked}>{children}</SelfLinkedContext>
              </EdgeLabelLayoutContext>
            </FoldControlsContext>
          </ArrowheadsContext>
        </FoldableContext>
      </DensityContext>
    </ViewMovesContext>
  </CanvasStoreContext>
)
