/*
 * Shows one set of tiles on a grid that can be arranged, has handles, follows its content, or is
 * only read. Each sample keeps its own copy of the places in state, so a move in one leaves the
 * others alone. The canvas reports new places through `onChange`, and they return to it as
 * `items`.
 */
import { GridCanvas, type GridCanvasItem, type GridCanvasProps } from '@quendal/design-system/grid-canvas'
import { GripVerticalGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'

export const title = 'Grids'

/**
 * The tiles fill twelve columns without a gap: 6, 3 and 3 in the first row. Sales is 9 wide and
 * lies under Orders and People, and Stock is 8 high, as much as the two rows of 4 beside it.
 */
const TILES: readonly GridCanvasItem[] = [
  { id: 'Orders', lg: { x: 0, y: 0, w: 6, h: 4 }, minW: 2 },
  { id: 'People', lg: { x: 6, y: 0, w: 3, h: 4 } },
  { id: 'Stock', lg: { x: 9, y: 0, w: 3, h: 8 } },
  { id: 'Sales', lg: { x: 0, y: 4, w: 9, h: 4 } },
]

/**
 * `handles` is taken out because it is for the tiles drawn here and not for the canvas. The other
 * props are spread last, so a caller can replace what is set before them.
 */
function Grid({ handles, ...props }: Partial<GridCanvasProps> & { handles?: boolean }) {
  // `TILES` is only the start; a change puts a new list in the state and leaves the constant as it
  // is.
  const [items, setItems] = useState(TILES)
  return (
    <GridCanvas
      items={items}
      onChange={setItems}
      itemLabel={(id) => id}
      renderItem={(id) => (
        <div className="flex h-full items-start gap-2 overflow-hidden rounded-group border bg-card p-3">
          {handles && (
            <span data-grid-drag-handle="">
              <GripVerticalGlyph className="size-4 text-muted-foreground" />
            </span>
          )}
          {id}
        </div>
      )}
      {...props}
    />
  )
}

export default function Grids() {
  return (
    <>
      <Example title="To arrange" note="Drag a tile or its corner, or use the arrow keys, also with Shift.">
        <Grid editable />
      </Example>
      <Example title="With handles" note="A finger moves a tile by its handle.">
        <Grid editable handles />
      </Example>
      <Example title="In lines">
        <Grid editable fit="content" />
      </Example>
      <Example title="To read, and narrow" className="max-w-80">
        <Grid />
      </Example>
    </>
  )
}
