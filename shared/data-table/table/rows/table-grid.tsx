/*
 * Builds the scrolling box with the head and the body, and settles beforehand what both rely on:
 * the fit of the columns, those to be drawn, and the row height. The box comes first without a
 * table, and head and body are mounted once the fit is ready. The drawn columns replace those of
 * the outer row basis, so head, body and `colgroup` work from one list. A request to show a cell
 * runs from the frame down to the handle of the body.
 */
import { type TableModel, useTable } from '@quendal/data-table/model/table-model'
import type { CellAddress } from '@quendal/data-table/rules/cells/cell-patch'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { GridSurface } from '@quendal/data-table/table/grid/grid-surface'
import { useMenuContext } from '@quendal/data-table/table/grid/use-menu-context'
import { columnWidthProperty } from '@quendal/data-table/table/layout/column-width-style'
import { ColumnMotion } from '@quendal/data-table/table/layout/drag/column-motion'
import { textScale } from '@quendal/data-table/table/layout/widths/label-width'
import { useRowLineMarks } from '@quendal/data-table/table/measuring/row-line-marks'
import { SideScrollControls } from '@quendal/data-table/table/measuring/side-scroll-controls'
import { useHeadInView } from '@quendal/data-table/table/measuring/use-head-in-view'
import { useTableFit } from '@quendal/data-table/table/measuring/use-table-fit'
import { useWholeRowHeight } from '@quendal/data-table/table/measuring/use-whole-row-height'
import { RowMoves } from '@quendal/data-table/table/row-moves/row-moves'
import { useColumnWindow } from '@quendal/data-table/table/row-window/use-column-window'
import { flag } from '@quendal/design-system/attributes'
import { ROW_HEIGHT_BY_DENSITY } from '@quendal/design-system/table/list-tokens'
import { type CSSProperties, Fragment, type ReactNode, type RefObject, useMemo, useRef } from 'react'
import { RowBasisProvider, useRowBasis } from './row-basis'
import { TableBody, type TableBodyHandle } from './table-body'
import { TableHead } from './table-head'

/**
 * Both kinds of frame take these props, so either can stand in the same spot. The plain one makes
 * no use of `reveal`.
 */
interface FrameProps {
  frame: RefObject<HTMLDivElement | null>
  reveal(address: CellAddress): void
  children: ReactNode
}

/** How many rows there are with the head, of which only those in view are drawn; -1 while nobody knows. */
const rowCountOf = ({ rows, grouping }: TableModel<unknown>): number => {
  // With groups the heads count as rows too, so the entries are counted: 3 heads and 20 rows give
  // 23, and 24 with the table head. Without groups it is the total, which may be unknown.
  const count = grouping.columnIds.length > 0 ? rows.entries.length : rows.total
  return count === undefined ? -1 : count + 1
}

const PlainFrame = ({ frame, children }: FrameProps) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it hears the requests for menus of what is drawn inside.
  <div
    ref={frame}
    data-orvek-table-scroll-frame=""
    className="relative flex min-h-0 min-w-0 flex-col"
    onContextMenu={useMenuContext()}
  >
    {children}
  </div>
)

/** The head and the rows, in the box in which they scroll. */
export function TableGrid() {
  // Another key makes React drop the old BoxedGrid with its refs, state and effects, and mount a
  // new one.
  const { grid } = useTable<unknown>()
  // The spreadsheet has a box of its own. All that measures or watches the old one begins anew with it.
  return <BoxedGrid key={grid.isOn ? 'spreadsheet' : 'plain'} />
}

function BoxedGrid() {
  const table = useTable<unknown>()
  const { scrollBox, settings, grid, density, selection } = table
  const frame = useRef<HTMLDivElement>(null)
  const tableRef = useRef<HTMLTableElement>(null)
  // Empty until the body is mounted, which waits for the fit. Calls through it must allow for
  // null.
  const body = useRef<TableBodyHandle>(null)
  const fit = useTableFit(table, tableRef)
  // `columns` are those to draw now; `spacers` hold the widths that stand for the ones left out at
  // the start and the end.
  const { columns, spacers } = useColumnWindow({ scrollBox, fit })
  const outer = useRowBasis<unknown>()
  // The order matters: `columns` and the fields after it must overwrite what `outer` brings. The
  // memo keeps the object the same between draws, as a new one would redraw all readers of the
  // context.
  const basis = useMemo(
    () => ({ ...outer, columns, spacers, frozenCount: fit.frozenCount, isSpreadsheet: grid.isOn }),
    [outer, columns, spacers, fit.frozenCount, grid.isOn],
  )

  // These three are told when the fit is ready, because before that the box holds no table. A
  // `stickyHeader` that isn't set counts as on; only false turns it off.
  useHeadInView(scrollBox, settings.stickyHeader !== false, fit.isReady)
  useWholeRowHeight(scrollBox, fit.isReady)
  useRowLineMarks(scrollBox, fit.isReady)

  // A height from the settings is taken as it is, without the text scale. Otherwise the height of
  // the density is scaled and rounded to whole pixels: 36 at a scale of 1.1 is 39.6, so 40. The
  // same number goes to the body and into the CSS property, so that counted and drawn heights
  // agree.
  const rowHeight = settings.rowHeight ?? Math.round(ROW_HEIGHT_BY_DENSITY[density] * textScale())
  const Frame = grid.isOn ? GridSurface : PlainFrame
  // The arrow reads `body.current` at the moment of the call. Handing over the method itself would
  // fix whatever was there during this draw, at first nothing.
  return (
    <Frame frame={frame} reveal={(address) => body.current?.reveal(address)}>
      <SideScrollControls scrollBox={scrollBox} drawnFor={fit.isReady && fit.columns} />
      <div ref={scrollBox} data-orvek-table-scroll="" className="relative min-h-0 overflow-auto">
        {basis.canMoveRows && <RowMoves />}
        {fit.isReady && (
          <RowBasisProvider value={basis as never}>
            <div data-orvek-table-room="">
              <table
                ref={tableRef}
                data-orvek-table-grid=""
                aria-busy={table.rows.isSettling || undefined}
                aria-rowcount={rowCountOf(table)}
                data-orvek-table-fit={flag(fit.widths)}
                data-orvek-table-density={density}
                style={{ ...fit.style, '--orvek-row-height': `${rowHeight}px` } as CSSProperties}
              >
                {fit.widths && (
                  <colgroup>
                    {selection.settings && <col style={{ width: fit.selectionWidth }} />}
                    {columns.map((column, place) => {
                      // The `col` elements must follow the order of the cells: selection, frozen
                      // columns, start spacer, other columns, end spacer, actions. One too many or
                      // too few shifts every width after it. With 2 frozen columns and a start
                      // spacer of 300, a `col` of 300 stands before the third column. The width is
                      // read from a CSS property, so it can change without a new `col`.
                      const id = columnId(column)
                      return (
                        <Fragment key={id}>
                          {place === fit.frozenCount && spacers.start > 0 && <col style={{ width: spacers.start }} />}
                          <col style={{ width: `var(${columnWidthProperty(id)})` }} />
                        </Fragment>
                      )
                    })}
                    {spacers.end > 0 && <col style={{ width: spacers.end }} />}
                    {basis.hasActions && <col style={{ width: fit.actionsWidth }} />}
                  </colgroup>
                )}
                <TableHead tableRef={tableRef} columns={columns} />
                <TableBody ref={body} rowHeight={rowHeight} />
              </table>
            </div>
            <ColumnMotion table={tableRef} order={JSON.stringify(columns.map((column) => columnId(column)))} />
          </RowBasisProvider>
        )}
      </div>
    </Frame>
  )
}
