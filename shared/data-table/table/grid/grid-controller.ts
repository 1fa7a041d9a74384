import {
  type CellAddress,
  type CellPatch,
  type CellRect,
  type CellRefusal,
  countedCells,
} from '@quendal/data-table/rules/cells/cell-patch'
import { cellsAsText, readPastedCells } from '@quendal/data-table/rules/paste/cell-texts'
import { type FillResult, planFill, planFillDown } from '@quendal/data-table/rules/series/plan-fill'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { createStore, type Store } from '@quendal/kit/listeners'
import { NO_VALUE } from '@quendal/kit/no-value'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import type { CellGridOptions, PatchSource } from './cell-grid-options'
import { boundsOf, type CellRange, cellCount, cellsIn, fillPreview, isSameCell } from './cell-places'
import { type GridMarks, NO_MARKS } from './grid-marks'
import { type CellMove, moveCell } from './move-cell'
import { layOutPaste, lostCells } from './plan-paste'
import { createUndoHistory, type UndoEntry } from './undo-history'

export type EndDirection = 'stay' | 'down' | 'up' | 'right' | 'left'

const VIEW_ONLY = 'This table is view-only — you can select and copy, but not change cells.'

const END_MOVES: Readonly<Record<EndDirection, CellMove | undefined>> = {
  stay: undefined,
  down: 'down',
  up: 'up',
  right: 'nextCell',
  left: 'prevCell',
}

/** The selection of cells, and all that is done with it. It knows no page: who draws the grid hands it the events. */
export interface GridController {
  readonly marks: Store<GridMarks>
  readonly range: CellRange | undefined
  readonly canUndo: boolean
  readonly canRedo: boolean
  /** Reads the rows and columns anew, and drops a selection of cells that are gone. */
  sync(): void
  select(from: CellAddress, to?: CellAddress): void
  drop(): void
  /** From the given cell where nothing is selected. */
  move(move: CellMove, from?: CellAddress): void
  extend(move: CellMove, from?: CellAddress): void
  extendTo(address: CellAddress): void
  selectRow(): void
  selectColumn(): void
  selectAll(): void
  /** Whether an editor opened. */
  edit(seed: string | null): boolean
  pressSpace(): boolean
  previewFill(address: CellAddress): void
  /** Fills what the preview shows. */
  endFill(): void
  fillDown(): Promise<void>
  clear(): Promise<void>
  /** The selected values as a text; the empty one without a selection. */
  selectionTsv(): string
  selectionAddresses(): { readonly rowIds: readonly string[]; readonly columnIds: readonly string[] }
  tellCopied(): void
  /** Where an edit would start, in words: the column, the value and the row. */
  words(): string
  pasteText(text: string): void
  undo(): Promise<void>
  redo(): Promise<void>
  /** Notes a change that was made through an editor, so that it can be undone too. */
  noteEdit(address: CellAddress, before: unknown, after: unknown): void
  /** Moves on from an editor that has closed. */
  endEdit(direction?: EndDirection, address?: CellAddress, via?: 'keyboard' | 'pointer'): void
}

const patchOf = ({ rowId, fieldName }: CellAddress, value: unknown): CellPatch => ({
  rowId,
  columnId: fieldName,
  value,
})

/** Nothing, null and the empty text are all an empty cell. */
const isSameValue = (one: unknown, other: unknown) => cellText(one) === cellText(other)

export function createGridController(read: () => CellGridOptions | undefined, undoDepth = 100): GridController {
  const history = createUndoHistory(undoDepth)
  const marks = createStore<GridMarks>(NO_MARKS, '[OrvekDataTable] A row could not show the selection')
  let range: CellRange | undefined
  let preview: CellRect | undefined

  const bounds = () => {
    const options = read()
    return options && boundsOf(range, options.places)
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
      anchor: places.placeOf(range?.anchor),
      preview,
      hasHandle: fillHandle !== false && !readOnly && onPatch !== undefined,
    })
  }

  function setRange(next: CellRange | undefined, revealed?: CellAddress) {
    const isSame = isSameCell(range?.anchor, next?.anchor) && isSameCell(range?.focus, next?.focus)
    if (!isSame) {
      range = next
      show()
    }
    if (revealed) read()?.reveal?.(revealed)
  }

  function setPreview(next: CellRect | undefined) {
    preview = next
    show()
  }

  /** Says so where nothing can be written. */
  function writable(): CellGridOptions | undefined {
    const options = read()
    if (!options) return undefined
    if (!options.readOnly && options.onPatch) return options
    options.notify?.(options.readOnlyReason ?? VIEW_ONLY)
    return undefined
  }

  function report(message: string, refusals: readonly CellRefusal[]) {
    const options = read()
    const [first, ...others] = refusals
    const reason = first && (options?.columnRefusal?.(first.columnId) ?? first.reason)
    const more = others.length > 0 ? `${others.length} more were left alone.` : undefined
    options?.notify?.([message, reason, more].filter(Boolean).join(' '))
  }

  /** Sorts out what the table refuses. */
  function check(patches: readonly CellPatch[]) {
    const validate = read()?.validateCell
    const accepted: CellPatch[] = []
    const refusals: CellRefusal[] = []
    for (const patch of patches) {
      const reason = validate && nullIfThrown(() => validate(patch))
      if (reason) refusals.push({ ...patch, reason })
      else accepted.push(patch)
    }
    return { accepted, refusals }
  }

  async function write(patches: readonly CellPatch[], source: PatchSource, label: string) {
    const options = read()
    if (!options || patches.length === 0) return
    const undo = patches.map((patch) => ({
      ...patch,
      value: nullIfThrown(() => options.valueAt(patch.rowId, patch.columnId)) ?? null,
    }))
    history.push({ undo, redo: patches, label })
    await options.onPatch?.(patches, source)
  }

  async function fill({ patches, skipped, summary }: FillResult, source: PatchSource, label: string) {
    const options = read()
    if (!options) return
    const named = skipped.map((refusal) => ({
      ...refusal,
      reason: refusal.reason.replace(refusal.columnId, () => options.labelOf(refusal.columnId)),
    }))
    const fitting: CellPatch[] = []
    const unfit: CellRefusal[] = []
    for (const patch of patches) {
      const fitted = options.fitValue(patch.rowId, patch.columnId, patch.value)
      if ('refusal' in fitted) unfit.push({ ...patch, reason: fitted.refusal })
      else fitting.push({ ...patch, value: fitted.value })
    }
    const { accepted, refusals } = check(fitting)
    const writing = write(accepted, source, label)
    // A dragged fill tells at once what it does; the others wait until it is done.
    if (source !== 'fill') await writing
    report(summary, [...named, ...unfit, ...refusals])
    await writing
  }

  const fillGrid = ({ places, valueAt, isColumnWritable }: CellGridOptions) => ({
    rowIds: places.rowIds,
    columnIds: places.columnIds,
    isColumnWritable,
    valueAt(row: number, column: number) {
      const address = places.addressAt(row, column)
      return address && valueAt(address.rowId, address.fieldName)
    },
  })

  function selectRect({ top, left, bottom, right }: CellRect) {
    const places = read()?.places
    const [anchor, focus] = [places?.addressAt(top, left), places?.addressAt(bottom, right)]
    if (anchor && focus) setRange({ anchor, focus })
  }

  /** Writes one side of the entry back into the cells that still hold the other one. */
  async function step(entry: UndoEntry, source: 'undo' | 'redo') {
    const options = read()
    if (!options) return
    const [from, to] = source === 'undo' ? [entry.redo, entry.undo] : [entry.undo, entry.redo]
    const patches = to.filter(({ rowId, columnId }, at) =>
      isSameValue(options.valueAt(rowId, columnId), from[at]?.value),
    )
    if (patches.length > 0) await options.onPatch?.(patches, source)
    const left = to.length - patches.length
    const told = [
      source === 'undo' && patches.length > 0 && `Undone: ${entry.label}.`,
      left === 1 && '1 cell has changed since and was left alone.',
      left > 1 && `${left} cells have changed since and were left alone.`,
    ]
    const message = told.filter(Boolean).join(' ')
    if (message) options.notify?.(message)
  }

  const controller: GridController = {
    marks,
    get range() {
      return range
    },
    get canUndo() {
      return history.canUndo
    },
    get canRedo() {
      return history.canRedo
    },
    sync() {
      if (!range && !preview) return
      const places = read()?.places
      if (!places?.placeOf(range?.anchor) || !places.placeOf(range?.focus)) range = undefined
      if (!range) preview = undefined
      show()
    },
    select: (from, to = from) => setRange({ anchor: from, focus: to }),
    drop() {
      preview = undefined
      range = undefined
      show()
    },
    move(move, from) {
      const options = read()
      const next = options && moveCell(range?.anchor ?? from, move, options.places)
      if (next) setRange({ anchor: next, focus: next }, next)
    },
    extend(move, from) {
      const options = read()
      const next = options && moveCell(range?.focus ?? from, move, options.places)
      if (next) setRange({ anchor: range?.anchor ?? next, focus: next }, next)
    },
    extendTo(address) {
      if (range) setRange({ anchor: range.anchor, focus: address })
    },
    selectRow() {
      const places = read()?.places
      const place = places?.placeOf(range?.anchor)
      if (places && place)
        selectRect({ top: place.row, bottom: place.row, left: 0, right: places.columnIds.length - 1 })
    },
    selectColumn() {
      const places = read()?.places
      const place = places?.placeOf(range?.anchor)
      if (places && place)
        selectRect({ top: 0, bottom: places.rowIds.length - 1, left: place.column, right: place.column })
    },
    selectAll() {
      const places = read()?.places
      if (places) selectRect({ top: 0, left: 0, bottom: places.rowIds.length - 1, right: places.columnIds.length - 1 })
    },
    edit(seed) {
      const options = read()
      if (!options || !range || options.readOnly) return false
      return options.onEditRequest?.(range.anchor, seed) ?? false
    },
    pressSpace() {
      const options = read()
      if (!options || !range) return false
      const { anchor } = range
      if (!options.readOnly && options.cellTakesSpace?.(anchor) && options.onEditRequest?.(anchor, null)) return true
      return options.onOpenRow?.(anchor.rowId) || controller.edit(null)
    },
    previewFill(address) {
      const [rect, place] = [bounds(), read()?.places.placeOf(address)]
      if (rect && place) setPreview(fillPreview(rect, place))
    },
    endFill() {
      const [source, target] = [bounds(), preview]
      setPreview(undefined)
      if (!source || !target) return
      const options = writable()
      if (!options) return
      selectRect(target)
      void fill(planFill({ ...fillGrid(options), source, target }), 'fill', 'Filled')
    },
    async fillDown() {
      const options = writable()
      const rect = bounds()
      if (options && rect) await fill(planFillDown({ ...fillGrid(options), range: rect }), 'fill-down', 'Filled down')
    },
    async clear() {
      const options = writable()
      const rect = bounds()
      if (!options || !rect) return
      const patches: CellPatch[] = []
      const fixed: CellRefusal[] = []
      for (const address of cellsIn(rect, options.places)) {
        const patch = patchOf(address, null)
        if (options.isColumnWritable(patch.columnId)) patches.push(patch)
        else fixed.push({ ...patch, reason: `${options.labelOf(patch.columnId)} cannot be cleared.` })
      }
      const { accepted, refusals } = check(patches)
      await write(accepted, 'clear', 'Cleared')
      report(`Cleared ${countedCells(accepted.length)}.`, [...fixed, ...refusals])
    },
    selectionTsv() {
      const options = read()
      const { rowIds, columnIds } = controller.selectionAddresses()
      if (!options || rowIds.length === 0) return ''
      return cellsAsText(rowIds.map((row) => columnIds.map((column) => options.copiedAt(row, column))))
    },
    selectionAddresses() {
      const [rect, places] = [bounds(), read()?.places]
      if (!rect || !places) return { rowIds: [], columnIds: [] }
      return {
        rowIds: places.rowIds.slice(rect.top, rect.bottom + 1),
        columnIds: places.columnIds.slice(rect.left, rect.right + 1),
      }
    },
    tellCopied() {
      const rect = bounds()
      read()?.notify?.(`Copied ${countedCells(rect ? cellCount(rect) : 1)}.`)
    },
    words() {
      const options = read()
      const place = options?.places.placeOf(range?.anchor)
      if (!options || !range || !place) return ''
      const { rowId, fieldName } = range.anchor
      const value = cellText(options.copiedAt(rowId, fieldName)) || NO_VALUE
      return `${options.labelOf(fieldName)}, ${value}, row ${place.row + 1}`
    },
    pasteText(text) {
      const options = writable()
      const start = options?.places.placeOf(range?.focus)
      if (!options || !start) return
      const rect = bounds()
      const from = rect ? { row: rect.top, column: rect.left } : start
      const layout = layOutPaste(readPastedCells(text), options.places, rect, from)
      selectRect(layout.area)

      const patches: CellPatch[] = []
      const unfit: CellRefusal[] = []
      for (const cell of layout.cells) {
        const patch = patchOf(cell, cell.text)
        if (!options.isColumnWritable(patch.columnId)) {
          unfit.push({ ...patch, reason: `${options.labelOf(patch.columnId)} cannot take a pasted value.` })
          continue
        }
        const typed = options.fitValue(patch.rowId, patch.columnId, cell.text)
        if ('refusal' in typed) unfit.push({ ...patch, reason: typed.refusal })
        else patches.push({ ...patch, value: typed.value })
      }
      const { accepted, refusals } = check(patches)
      const left = [...unfit, ...refusals]
      const apply = () => write(accepted, 'paste', 'Pasted')
      if (options.onPastePlan) {
        const { overflow, pastRightEdge } = layout
        options.onPastePlan({ accepted, refusals: left, overflow, pastRightEdge, apply })
        return
      }
      void apply()
      const lost = lostCells(layout)
      const ignored = lost > 0 ? ` ${lost} landed past the edge of the table and were ignored.` : ''
      report(`Pasted ${countedCells(accepted.length)}.${ignored}`, left)
    },
    async undo() {
      const entry = writable() && history.back()
      if (entry) await step(entry, 'undo')
    },
    async redo() {
      const entry = writable() && history.forth()
      if (entry) await step(entry, 'redo')
    },
    noteEdit(address, before, after) {
      history.push({ undo: [patchOf(address, before ?? null)], redo: [patchOf(address, after)], label: 'Edited' })
    },
    endEdit(direction = 'stay', address, via = 'keyboard') {
      if (via === 'pointer' && range && address && !isSameCell(range.focus, address)) return
      const move = END_MOVES[direction]
      if (!move) {
        if (!range && address) controller.select(address)
        return
      }
      const options = read()
      const start = address ?? range?.focus
      const next = options && start && moveCell(start, move, options.places)
      if (next) setRange({ anchor: next, focus: next }, next)
    },
  }
  return controller
}
