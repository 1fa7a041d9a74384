/*
 * Lays out what surrounds the boxes and lines of a canvas: background, label placement, fold
 * buttons, minimap, tools and the host's slots. With chrome, the top slots go into its toolbar and
 * the first fit may run; without it, they stand in plain panels. A remembered view is corrected
 * only if the graph is out of view, and so takes the place of the first fit.
 */
import { Background, type BackgroundVariant, type MiniMapProps, Panel } from '@xyflow/react'
import type { ComponentType, ReactNode } from 'react'
import { FirstFitLayer, FitIfOutOfView } from '../fit/first-fit'
import type { FitOptions } from '../fit/fit-options'
import { FoldButtons } from '../folds/fold-buttons'
import type { Folds } from '../folds/use-folds'
import type { EdgeLabelLayout } from '../lines/edge-label-layout'
import type { EdgeLabelOptions } from '../lines/edge-label-options'
import { EdgeLabelPlacer } from '../lines/edge-label-placer'
import type { GraphDetails } from '../menus/menu'
import { BottomBar } from '../tools/bottom-bar'
import type { ChromeSettings } from '../tools/chrome'
import { GraphChrome } from '../tools/graph-chrome'
import { GraphMinimap } from '../tools/graph-minimap'
import type { CanvasLive } from './live'
import { LiveBinder } from './live-binder'

/** Elements of the host, and where they stand. */
export interface CanvasSlots {
  /** Panels of the library, which place themselves. */
  readonly panels?: ReactNode
  /**
   * Without chrome this panel carries data-graph-toolbar, which the one at the right does not.
   */
  readonly topLeft?: ReactNode
  readonly topRight?: ReactNode
  /**
   * Shown only with chrome, since the plain panels have no place for it.
   */
  readonly toolbarEnd?: ReactNode
  /**
   * Stands 80 pixels from the top, in the middle.
   */
  readonly emptyState?: ReactNode
  readonly bottomBar?: ReactNode
  readonly overlays?: ReactNode
  readonly contextMenu?: ReactNode
  readonly addStepPicker?: ReactNode
}

interface CanvasLayersProps {
  readonly live: CanvasLive
  readonly slots: CanvasSlots
  readonly folds: Folds
  /** Until then the buttons of branches would be placed anew with each few boxes that come. */
  readonly hasAllBoxes: boolean
  readonly details: GraphDetails
  readonly background: { readonly variant: BackgroundVariant; readonly color: string }
  readonly labelLayout: EdgeLabelLayout
  readonly edgeLabels: EdgeLabelOptions | undefined
  /**
   * Undefined draws no minimap, while an empty object draws one with no settings from here.
   */
  readonly minimap: Partial<MiniMapProps> | undefined
  /**
   * Its presence also decides whether the first fit can run, not just which tools are seen.
   */
  readonly chrome: ChromeSettings | undefined
  /**
   * Their index is their key, so a list that changed its order would hand the state of one marker
   * to another.
   */
  readonly markers: readonly ComponentType[]
  /**
   * Counts here only with chrome and without a remembered view.
   */
  readonly fitView: boolean
  readonly fitViewOptions: FitOptions | undefined
  /** The canvas opened in the view in which it was left. */
  readonly wasRemembered: boolean
}

/** All that a canvas draws beside its boxes and lines. */
export const CanvasLayers = ({
  live,
  slots,
  folds,
  hasAllBoxes,
  details,
  background,
  labelLayout,
  edgeLabels,
  minimap,
  chrome,
  markers,
  fitView,
  fitViewOptions,
  wasRemembered,
}: CanvasLayersProps) => (
  <>
    <Background gap={20} size={1.25} {...background} />
    <LiveBinder live={live} />
    <EdgeLabelPlacer layout={labelLayout} options={edgeLabels} />
    {wasRemembered && <FitIfOutOfView options={fitViewOptions} />}
    {hasAllBoxes && folds.state.foldable.size > 0 && (
      <FoldButtons folds={folds} details={details} fitOptions={fitViewOptions} />
    )}
    {slots.panels}
    {minimap && (
      <Panel position="bottom-right">
        <GraphMinimap props={minimap} />
      </Panel>
    )}
    {chrome ? (
      <>
        <GraphChrome
          chrome={chrome}
          topLeft={slots.topLeft}
          topRight={slots.topRight}
          toolbarEnd={slots.toolbarEnd}
          menuLive={live}
        />
        {fitView && !wasRemembered && <FirstFitLayer options={fitViewOptions} />}
      </>
    ) : (
      <>
        {slots.topLeft && (
          <Panel position="top-left" data-graph-toolbar>
            {slots.topLeft}
          </Panel>
        )}
        {slots.topRight && <Panel position="top-right">{slots.topRight}</Panel>}
      </>
    )}
    {slots.emptyState && (
      <Panel position="top-center" style={{ top: 80, marginTop: 0 }}>
        {slots.emptyState}
      </Panel>
    )}
    {markers.map((Marker, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: They never change their order.
      <Marker key={index} />
    ))}
    {slots.bottomBar && <BottomBar>{slots.bottomBar}</BottomBar>}
    {slots.overlays}
  </>
)
