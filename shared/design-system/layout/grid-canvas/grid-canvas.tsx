/*
 * Draws tiles on a grid for two widths and lets a person move and resize them by pointer or
 * keyboard. The places for both widths are resolved from the caller's items, and the canvas's own
 * width says which of the two is being edited. A pointer gesture holds a trial layout that is
 * drawn in place of the resolved one, while an arrow key works out the next layout at once. Both
 * end in the same commit, which reports the new placements to the caller and announces where the
 * tile is. The result is not stored here, so a tile falls back to its old place unless the caller
 * passes new items.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { useSizeRef } from '@quendal/design-system/use-size-ref'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import {
  type CSSProperties,
  type KeyboardEvent,
  memo,
  type PointerEvent,
  type ReactNode,
  useMemo,
  useRef,
  useState,
} from 'react'
import { type GridBox, type GridDirection, gridRows, nudgeBox, placementOf, samePlacement } from './boxes'
import {
  GRID_CANVAS_COLUMNS,
  GRID_CANVAS_GAP_PX,
  GRID_CANVAS_PHONE_MAX_PX,
  GRID_CANVAS_ROW_PX,
  type GridBreakpoint,
  type GridCanvasItem,
  type GridFit,
  resolveGridCanvas,
} from './canvas'
import { packLines, stepLines } from './lines'
import { useGridGesture } from './use-grid-gesture'

export interface GridTileContext {
  /**
   * Follows the width of the canvas itself, not that of the window.
   */
  readonly breakpoint: GridBreakpoint
  readonly editing: boolean
}

export interface GridCanvasProps {
  /**
   * The ids must differ, since they serve as React keys and as the keys of the maps that match
   * boxes to tiles.
   */
  items: readonly GridCanvasItem[]
  renderItem: (id: string, context: GridTileContext) => ReactNode
  /** Tiles can be moved and resized. */
  editable?: boolean
  /** Gets all tiles after an edit, with the placements of the edited grid replaced. */
  onChange?: (items: GridCanvasItem[], edit: { breakpoint: GridBreakpoint; id: string }) => void
  /** A tile's name for screen readers. */
  itemLabel?: (id: string) => string
  /** In px. */
  rowHeight?: number
  /** In px. */
  gap?: number
  /**
   * With 'content' the tiles flow in lines, each one line high. Any other value counts as 'cells'.
   */
  fit?: GridFit
  className?: string
  'aria-label'?: string
}

const ARROWS: Readonly<Record<string, GridDirection>> = {
  ArrowLeft: 'left',
  ArrowRight: 'right',
  ArrowUp: 'up',
  ArrowDown: 'down',
}

/** The layout after an arrow key; nothing for a key that means nothing here. */
function layoutAfterKey(
  boxes: readonly GridBox[],
  id: string,
  direction: GridDirection,
  { cols, fit, resize }: { cols: number; fit: GridFit; resize: boolean },
): GridBox[] | undefined {
  if (fit === 'cells') return nudgeBox(boxes, id, direction, cols, resize)
  const isSideways = direction === 'left' || direction === 'right'
  // In lines a tile has no height to change, so Shift with up or down gives no layout. After a new
  // width the lines are packed again, as a wider tile may push the next one to another line.
  if (resize) return isSideways ? packLines(nudgeBox(boxes, id, direction, cols, true), cols) : undefined
  // Up acts like left and down like right: the tile changes places with its neighbour in reading
  // order.
  return stepLines(boxes, id, direction === 'left' || direction === 'up' ? -1 : 1, cols)
}

/** Lays tiles out on a grid. The layout is the caller's: an edit only reports the next one. */
export function GridCanvas(props: GridCanvasProps) {
  const { items, renderItem, editable = false, onChange, itemLabel, className, 'aria-label': label } = props
  const fit = props.fit === 'content' ? 'content' : 'cells'
  // A gesture divides by this height, so zero, a negative or a non-finite number gives way to the
  // default.
  const rowHeight = isFiniteNumber(props.rowHeight) && props.rowHeight > 0 ? props.rowHeight : GRID_CANVAS_ROW_PX
  const canvas = useRef<HTMLDivElement>(null)
  const [breakpoint, setBreakpoint] = useState<GridBreakpoint>('lg')
  const [announced, setAnnounced] = useState('')
  // Both lists are read by the index of the item further down, so they have to keep the order of
  // the items.
  const resolved = useMemo(() => resolveGridCanvas(items, fit), [items, fit])

  const readWidth = useSizeRef<HTMLDivElement>(({ clientWidth }) => {
    // An element that is not displayed has a width of 0, which must not switch the canvas to the
    // narrow grid.
    setBreakpoint(clientWidth > 0 && clientWidth < GRID_CANVAS_PHONE_MAX_PX ? 'sm' : 'lg')
  })

  // The breakpoint is passed in because a gesture commits to the grid it began on, even if the
  // canvas has changed its width since.
  function commit(edited: GridBreakpoint, id: string, boxes: readonly GridBox[]): void {
    const placements = new Map(boxes.map((each) => [each.id, placementOf(each)]))
    const box = placements.get(id)
    // The tile may have gone while it was dragged.
    if (!box || !items.some((item) => item.id === id)) return
    const before = resolved[edited]
    // A tile put back where it was reports no edit, though its place is still announced. A tile
    // that came during the gesture has no new placement and counts as unchanged.
    if (before.some((each) => !samePlacement(placements.get(each.id) ?? each, each))) {
      const placed = items.map((item, index): GridCanvasItem => {
        const own = placements.get(item.id) ?? placementOf(before[index] ?? item.lg)
        // An edit of the narrow grid gives every tile a narrow placement, also those that had
        // none. An edit of the wide grid leaves the narrow ones alone, and a missing one stays
        // missing.
        const sm = edited === 'sm' ? own : item.sm
        return { id: item.id, lg: edited === 'lg' ? own : item.lg, ...(sm && { sm }) }
      })
      onChange?.(placed, { breakpoint: edited, id })
    }
    const size = `${box.w} wide, ${box.h} tall`
    // Boxes count from 0 and people from 1: x 0 and y 2 are read out as column 1, row 3.
    setAnnounced(`${itemLabel?.(id) || 'Item'}: column ${box.x + 1}, row ${box.y + 1}, ${size}`)
  }

  const { gesture, press } = useGridGesture({
    canvas,
    editable,
    breakpoint,
    boxes: resolved[breakpoint],
    fit,
    rowHeight,
    commit,
  })
  const drawn = gesture ? { ...resolved, [gesture.breakpoint]: gesture.boxes } : resolved
  // By id, since tiles may come and go during a gesture.
  const gestureBoxes = new Map(gesture?.boxes.map((box) => [box.id, box]))

  function hearKey(event: KeyboardEvent<HTMLElement>): void {
    const direction = ownValue(ARROWS, event.key)
    const hasModifier = event.altKey || event.ctrlKey || event.metaKey
    // Keys pressed in a field or button inside the tile bubble up to here as well, and must not
    // move it.
    if (!direction || hasModifier || event.target !== event.currentTarget) return
    const id = event.currentTarget.dataset.gridItem ?? ''
    const cols = GRID_CANVAS_COLUMNS[breakpoint]
    const next = layoutAfterKey(resolved[breakpoint], id, direction, { cols, fit, resize: event.shiftKey })
    if (!next) return
    // Called only once there is a layout, so a key that does nothing here keeps its usual effect,
    // such as scrolling.
    event.preventDefault()
    commit(breakpoint, id, next)
  }

  const style = {
    '--grid-row': `${rowHeight}px`,
    '--grid-gap': `${props.gap ?? GRID_CANVAS_GAP_PX}px`,
    '--grid-cols-lg': GRID_CANVAS_COLUMNS.lg,
    '--grid-cols-sm': GRID_CANVAS_COLUMNS.sm,
    // Room to drop a tile below the last one.
    '--grid-rows-lg': gridRows(drawn.lg) + (gesture?.breakpoint === 'lg' ? 1 : 0),
    '--grid-rows-sm': gridRows(drawn.sm) + (gesture?.breakpoint === 'sm' ? 1 : 0),
  }
  const landing = gesture?.boxes.find(({ id }) => id === gesture.id)
  return (
    <div
      ref={useMergedRefs(canvas, readWidth)}
      {...(label && { role: 'region', 'aria-label': label })}
      className={cn('orvek-grid-canvas', className)}
      data-editing={flag(editable)}
      data-gesture={gesture?.mode}
      data-fit={fit === 'content' ? 'content' : undefined}
      data-breakpoint={breakpoint}
      style={style as CSSProperties}
    >
      <div className="orvek-grid-canvas-field">
        {landing && (
          <div
            aria-hidden
            className="orvek-grid-canvas-placeholder"
            style={placementStyle({ lg: landing, sm: landing })}
          />
        )}
        {items.map(({ id }, index) => {
          const isDragged = gesture?.id === id
          const [lg, sm] = [resolved.lg[index], resolved.sm[index]]
          if (!lg || !sm) return null
          // The pointer carries a moved tile away from its first cell; the placeholder shows where it will land.
          const moved = isDragged && gesture.mode === 'move' ? undefined : gestureBoxes.get(id)
          // The trial box replaces only the place at the gesture's breakpoint; the other width
          // keeps its resolved one.
          const places = { lg, sm, ...(moved && gesture && { [gesture.breakpoint]: moved }) }
          return (
            <GridTile
              key={id}
              id={id}
              style={placementStyle(places)}
              label={editable ? itemLabel?.(id) : undefined}
              isDragged={isDragged}
              editable={editable}
              onPointerDown={press}
              onKeyDown={hearKey}
            >
              <TileContent id={id} renderItem={renderItem} breakpoint={breakpoint} editing={editable} />
            </GridTile>
          )
        })}
      </div>
      <div aria-live="polite" className="orvek-grid-canvas-live sr-only">
        {announced}
      </div>
    </div>
  )
}

/**
 * Writes each box as custom properties named after its size: x 3 under lg becomes --gx-lg 3 and
 * --gc-lg 4. Both sizes are written at once, whichever is in use.
 */
function placementStyle(places: Record<GridBreakpoint, GridBox>): CSSProperties {
  const entries = Object.entries(places).flatMap(([size, { x, y, w, h }]) => [
    [`--gx-${size}`, x],
    [`--gy-${size}`, y],
    [`--gw-${size}`, w],
    [`--gh-${size}`, h],
    // Grid lines count from 1.
    [`--gc-${size}`, x + 1],
    [`--gr-${size}`, y + 1],
  ])
  return Object.fromEntries(entries)
}

interface GridTileProps {
  id: string
  style: CSSProperties
  label: string | undefined
  isDragged: boolean
  editable: boolean
  onPointerDown: (event: PointerEvent<HTMLElement>) => void
  onKeyDown: (event: KeyboardEvent<HTMLElement>) => void
  children: ReactNode
}

function GridTile({ id, style, label, isDragged, editable, onPointerDown, onKeyDown, children }: GridTileProps) {
  const tile = useRef<HTMLDivElement>(null)
  useNextFocus(tile, '[data-grid-item]')
  // Spreading false adds nothing, so a tile that cannot be edited takes no focus, has no role and
  // hears neither pointer nor keys.
  const editing = editable && {
    role: 'group',
    tabIndex: 0,
    'aria-label': label ? `${label}. Arrow keys move, Shift and arrow keys resize.` : undefined,
    onPointerDown,
    onKeyDown,
  }
  return (
    <div
      ref={tile}
      className="orvek-grid-canvas-item"
      data-grid-item={id}
      data-dragging={flag(isDragged)}
      style={style}
      {...editing}
    >
      <div className="orvek-grid-canvas-content">{children}</div>
      {editable && <div aria-hidden className="orvek-grid-canvas-resize" data-grid-resize="" />}
    </div>
  )
}

interface TileContentProps extends GridTileContext {
  id: string
  /**
   * The memo compares props by identity, so the caller has to pass the same function on each
   * render. One made inline draws the content of every tile again at each step of a drag.
   */
  renderItem: GridCanvasProps['renderItem']
}

/** While a tile is dragged, the others only change their places. */
const TileContent = memo(({ id, renderItem, breakpoint, editing }: TileContentProps) =>
  renderItem(id, { breakpoint, editing }),
)
