/*
 * Shows the whole graph in a small box whose size follows the pane width, and moves the view to a
 * pressed point. Colours come from the host's function, with a default for nodes where it gives
 * none.
 */
import { MiniMap, type MiniMapProps, type Node, useReactFlow, useViewportStore } from '@xyflow/react'
import { useContext } from 'react'
import { isFrameLike } from '../canvas/drawn'
import { ViewMovesContext } from '../canvas/moves'
import type { MinimapSettings } from './chrome'
import { minimapSize } from './pane'

const MOVE_MS = 150

/**
 * Frames are tested first, so a selected frame stays faint and does not cover the nodes on it with
 * a strong colour.
 */
const defaultColor = (node: Node): string => {
  if (isFrameLike(node)) return 'hsl(var(--muted-foreground) / 0.15)'
  return node.selected ? 'hsl(var(--primary))' : 'hsl(var(--muted-foreground) / 0.55)'
}

/** The whole graph in small. A press moves the view there. */
export function GraphMinimap({ nodeColor, props }: Pick<MinimapSettings, 'nodeColor' | 'props'>) {
  const flow = useReactFlow()
  const moves = useContext(ViewMovesContext)
  const paneWidth = useViewportStore(({ width }) => width)
  const size = minimapSize(paneWidth)
  // The host's `props` come last here and can replace these settings, the press included. Size,
  // position and node colour are set later on the element and win over them.
  const settings: MiniMapProps = {
    pannable: true,
    zoomable: true,
    ariaLabel: 'A small map of the whole graph: press to move there',
    nodeStrokeWidth: 0,
    nodeBorderRadius: 4,
    onClick(_event, { x, y }) {
      moves?.mark()
      // The present zoom is passed on, because `setCenter` goes to the largest zoom without one.
      flow.setCenter(x, y, { zoom: flow.getZoom(), duration: MOVE_MS })
    },
    ...props,
  }
  return (
    <div
      className="nopan shrink-0 overflow-hidden rounded-lg border shadow-sm"
      style={size}
      data-graph-minimap
      data-no-pan
    >
      <MiniMap
        {...settings}
        {...size}
        position="bottom-right"
        style={{ ...settings.style, position: 'static', margin: 0 }}
        nodeColor={(node: Node) => nodeColor?.(node) ?? defaultColor(node)}
      />
    </div>
  )
}
