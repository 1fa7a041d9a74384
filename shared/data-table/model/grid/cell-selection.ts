import type { CellAddress, CellRect } from '@quendal/data-table/rules/cells/cell-patch'
import { cellsAsText } from '@quendal/data-table/rules/paste/cell-texts'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { createStore } from '@quendal/kit/listeners'
import { NO_VALUE } from '@quendal/kit/no-value'
import { afterPress } from '@quendal/kit/presses/after-press'
import { BLIND_MS } from '@quendal/kit/presses/times'
import { shortened } from '@quendal/kit/whole-characters'
import type { CellGridOptions } from './cell-grid-options'
import {
  boundsOf,
  type CellPlaces,
  type CellRange,
  cellCount,
  cellPlaces,
  fillPreview,
  isSameCell,
  movedRect,
} from './cell-places'
import { type GridMarks, NO_MARKS } from './grid-marks'
import { besideGone, type CellMove, moveCell } from './move-cell'

/** Of each part. The engine lays them out as if they were seen, for minutes where a million letters have several directions. */
const MOST_TOLD = 10_000

/** Which cells are selected, and how that moves. */
export function createCellSelection(read: () => CellGridOptions | undefined) {
  const marks = createStore<GridMarks>(NO_MARKS, '[OrvekDataTable] A row could not show the selection')
  let range: CellRange | undefined
  /** The selection has come from another row, or from nowhere. */
  let isInNewRow = false
  let preview: CellRect | undefined
  /** Where the last selection ended, and among which others: the arrow keys go on from there. */
  let ended: { readonly cell: CellAddress; readonly among: CellPlaces } | undefined
  /** What stood there until a moment ago, the oldest first. */
  let former: readonly { readonly places: CellPlaces; readonly until: number }[] = []
  /** Of a row that keeps its place. */
  let letGo: (() => void) | undefined
  /** Of the one before, while the press lasts that has led away from it. */
  let letLastGo: (() => void) | undefined

  const active = () => range?.active ?? range?.anchor

  const bounds = () => {
    const options = read()
    return options && boundsOf(range, options.places)
  }

  function letRowGo() {
    letLastGo?.()
    letGo?.()
    letLastGo = undefined
    letGo = undefined
  }

  /** The selection has gone on from the row, maybe by a press: the row that was pressed must not move away below it. */
  function leaveRow() {
    if (!letGo) return
    letLastGo = letGo
    letGo = undefined
    afterPress(letLastGo)
  }

  function show() {
    const options = read()
    if (!options || !(range || preview)) {
      marks.set(NO_MARKS)
      return
    }
    const { places, readOnly, fillHandle, onPatch } = options
    marks.set({
      places,
      bounds: boundsOf(range, places),
      anchor: places.placeOf(active()),
      preview,
      hasHandle: fillHandle !== false && !readOnly && onPatch !== undefined,
    })
  }

  function setRange(next: CellRange, revealed?: CellAddress) {
    const isSame = (['anchor', 'focus', 'active'] as const).every((part) => isSameCell(range?.[part], next[part]))
    if (!isSame) {
      isInNewRow = active()?.rowId !== (next.active ?? next.anchor).rowId
      range = next
      ended = undefined
      show()
      if (isInNewRow) leaveRow()
    }
    if (revealed) read()?.reveal?.(revealed)
  }

  function cellAfter(move: CellMove, start: CellAddress | undefined): CellAddress | undefined {
    const places = read()?.places
    if (!places) return undefined
    if (start || !ended || places.placeOf(ended.cell)) return moveCell(start ?? ended?.cell, move, places)
    const beside = besideGone(ended.cell, move, ended.among, places)
    // Where the list has ended, the key selects nothing: what is pasted next is meant for no other row.
    ended = undefined
    return beside
  }

  const formerSeen = () => former.filter(({ until }) => performance.now() - until < BLIND_MS)

  /**
   * The cells as the person has last seen them, and below them those that have come since. Whoever types a list of amounts looks
   * at their paper: where a colleague's row has just come in between, all that follow would go one row too far.
   */
  function placesSeen(): CellPlaces | undefined {
    const now = read()?.places
    const [seen] = formerSeen()
    return seen && now ? cellPlaces([...new Set([...seen.places.rowIds, ...now.rowIds])], now.columnIds) : now
  }

  function drop() {
    preview = undefined
    const cell = active()
    if (cell) ended = { cell, among: marks.get().places }
    range = undefined
    show()
    leaveRow()
  }

  function selectRect({ top, left, bottom, right }: CellRect, places = read()?.places, start?: CellAddress) {
    const [anchor, focus] = [places?.addressAt(top, left), places?.addressAt(bottom, right)]
    if (anchor && focus) setRange({ anchor, focus, active: start })
  }

  /**
   * Draws the selection out over all rows, all columns or both. What is typed then still goes into the cell where the person
   * was: many press Ctrl+A to replace a value.
   */
  function widen(over: { readonly rows?: boolean; readonly columns?: boolean }) {
    const places = read()?.places
    const place = places?.placeOf(active()) ?? (over.rows && over.columns ? { row: 0, column: 0 } : undefined)
    if (!places || !place) return
    const rect = {
      top: over.rows ? 0 : place.row,
      bottom: over.rows ? places.rowIds.length - 1 : place.row,
      left: over.columns ? 0 : place.column,
      right: over.columns ? places.columnIds.length - 1 : place.column,
    }
    selectRect(rect, places, active())
  }

  function selectionAddresses(): { readonly rowIds: readonly string[]; readonly columnIds: readonly string[] } {
    const [rect, places] = [bounds(), read()?.places]
    if (!rect || !places) return { rowIds: [], columnIds: [] }
    return {
      rowIds: places.rowIds.slice(rect.top, rect.bottom + 1),
      columnIds: places.columnIds.slice(rect.left, rect.right + 1),
    }
  }

  return {
    /** For rows: each reads its own share. */
    marks,
    get range() {
      return range
    },
    /** Where an edit would start. */
    get active() {
      return active()
    },
    bounds,
    placesSeen,
    selectRect,
    selectionAddresses,
    /** Reads the rows and columns anew. The same cells stay selected; where they no longer stand together, none does. */
    sync() {
      if (!range) return
      const [before, places, corners] = [marks.get(), read()?.places, bounds()]
      former = [...formerSeen(), { places: before.places, until: performance.now() }]
      const rect = places && corners && before.bounds && movedRect(before.bounds, before.places, places)
      preview = rect && preview && movedRect(preview, before.places, places)
      if (!rect || !places?.placeOf(active())) {
        ended = { cell: active() ?? range.anchor, among: before.places }
        range = undefined
        leaveRow()
      }
      // What was a corner may lie within by now.
      else if (cellCount(rect) > cellCount(corners)) selectRect(rect, places, range.active)
      show()
    },
    select: (from: CellAddress, to: CellAddress = from) => setRange({ anchor: from, focus: to }),
    /** The person has asked for other rows or another order, and sees what comes. */
    forgetFormer() {
      former = []
    },
    drop,
    /**
     * The active row keeps its place until the selection goes on to another, even if what is written now sorts it away: whoever
     * fills in row after row would else go on beside its new place.
     */
    holdRow() {
      // Where a row stands is told by its neighbours, so the last one goes to its place first.
      letLastGo?.()
      const letBeforeGo = letGo
      const cell = active()
      letGo = cell && read()?.hold?.(cell.rowId)
      letBeforeGo?.()
    },
    letRowGo,
    /** From the given cell where nothing is selected. */
    move(move: CellMove, from?: CellAddress) {
      const seen = placesSeen()
      const start = active()
      const next = seen?.placeOf(start) ? moveCell(start, move, seen) : cellAfter(move, start ?? from)
      // What is typed next was meant for a row that has just gone.
      if (next && !read()?.places.placeOf(next)) drop()
      else if (next) setRange({ anchor: next, focus: next }, next)
    },
    extend(move: CellMove, from?: CellAddress) {
      const next = cellAfter(move, range?.focus ?? from)
      if (next) setRange({ anchor: range?.anchor ?? next, focus: next }, next)
    },
    extendTo(address: CellAddress) {
      if (range) setRange({ anchor: range.anchor, focus: address })
    },
    selectRow: () => widen({ columns: true }),
    selectColumn: () => widen({ rows: true }),
    selectAll: () => widen({ rows: true, columns: true }),
    /** Shows what a fill would reach. */
    previewFill(address: CellAddress) {
      const [rect, place] = [bounds(), read()?.places.placeOf(address)]
      if (!rect || !place) return
      preview = fillPreview(rect, place)
      show()
    },
    takePreview(): CellRect | undefined {
      const shown = preview
      preview = undefined
      show()
      return shown
    },
    /** The selected values as a text; the empty one without a selection. */
    selectionTsv(): string {
      const options = read()
      const { rowIds, columnIds } = selectionAddresses()
      if (!options || rowIds.length === 0) return ''
      return cellsAsText(rowIds.map((row) => columnIds.map((column) => options.copiedAt(row, column))))
    },
    /** Where an edit would start, in words: the column, the value and the row, with its title when it is another one. */
    words(): string {
      const options = read()
      const cell = active()
      const place = options?.places.placeOf(cell)
      if (!options || !cell || !place) return ''
      const { rowId, fieldName } = cell
      const value = cellText(options.copiedAt(rowId, fieldName)) || NO_VALUE
      const title = isInNewRow ? options.titleOf(rowId) : ''
      const told = [options.labelOf(fieldName), value, title !== value && title, `row ${place.row + 1}`]
      return told.flatMap((part) => (part ? [shortened(part, MOST_TOLD)] : [])).join(', ')
    },
  }
}

export type CellSelection = ReturnType<typeof createCellSelection>
