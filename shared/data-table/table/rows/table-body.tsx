/*
 * Draws the body of the table, with only some entries as real rows and empty rows of the right
 * height in place of the others. One `heights` record, in places of `entries`, serves the row
 * window and the stretches that are drawn. Focus, an open editor and expanded rows add places that
 * stay drawn outside the window. Rows report their opened heights through a context, which changes
 * `heights` and so the gaps. Calls from above come in through the `reveal` handle, and keys are
 * caught on the `tbody` before the cells hear them.
 */
import { useStored } from '@quendal/data-table/model/live/stores'
import { useTable } from '@quendal/data-table/model/table-model'
import type { CellAddress } from '@quendal/data-table/rules/cells/cell-patch'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import type { RowEntry } from '@quendal/data-table/rules/grouping/row-entries'
import { GroupEntry } from '@quendal/data-table/table/groups/group-entry'
import { stretchesOf } from '@quendal/data-table/table/row-window/drawn-rows'
import { useRowWindow } from '@quendal/data-table/table/row-window/use-row-window'
import { useScrollAnchor } from '@quendal/data-table/table/row-window/use-scroll-anchor'
import { keepOneTabStop } from '@quendal/design-system/rows/row-stops'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { type FocusEvent, Fragment, type Ref, useImperativeHandle, useMemo, useRef, useState } from 'react'
import { BodyRow } from './body-row'
import { cellsInRow, EmptyBody, LoadingBody } from './empty-body'
import { opensRow } from './open-row'
import { OpenedHeightsProvider } from './opened-heights'
import { MOST_ROWS_OF_OWN_HEIGHT, useRowBasis } from './row-basis'
import { useRowKeys } from './use-row-keys'

export interface TableBodyHandle {
  /** Brings the cell into view, also if its row isn't drawn. */
  reveal(address: CellAddress): void
}

/**
 * One shared empty map is enough as the first state, as a new height goes into a copy and never
 * into this one.
 */
const NO_HEIGHTS: ReadonlyMap<string, number> = new Map()

/**
 * The outcome is a string, so two draws with the same classes give equal values, which fresh
 * objects would not. Of the ids a and b, where only b has the class "late", it gives {"b":"late"};
 * without any class it gives undefined.
 */
const cellClassesOf = (ids: readonly string[], classOf: (id: string) => string | undefined) => {
  const classes = ids.flatMap((id) => {
    const own = classOf(id)
    return own ? [[id, own]] : []
  })
  return classes.length > 0 ? JSON.stringify(Object.fromEntries(classes)) : undefined
}

/** The rows in view, between the room of all others. */
export function TableBody({ ref, rowHeight }: { ref: Ref<TableBodyHandle>; rowHeight: number }) {
  const table = useTable<unknown>()
  const { rows, settings, scrollBox, selection, query, grouping, edits } = table
  const basis = useRowBasis()
  const { entries } = rows
  const body = useRef<HTMLTableSectionElement>(null)
  // Kept by row id. A height stays here after its row is folded, and counts again only once the
  // row is expanded.
  const [openedHeights, setOpenedHeights] = useState(NO_HEIGHTS)
  // With exactly MOST_ROWS_OF_OWN_HEIGHT loaded rows and no set height, rows still have their own
  // heights; one more switches to a single height.
  const hasOneHeight = settings.rowHeight !== undefined || rows.loaded.length > MOST_ROWS_OF_OWN_HEIGHT
  const { expanded } = table.open
  // The window counts in places, so the heights are moved here from ids to places. An expanded row
  // at place 3 that reported 240 gives the pair 3 and 240. One that has not reported yet is left
  // out and counts with the common height until it does.
  const heights = useMemo(() => {
    const opened = new Map<number, number>()
    if (expanded.size > 0) {
      for (const [place, entry] of entries.entries()) {
        const height = entry.kind === 'row' && expanded.has(entry.id) ? openedHeights.get(entry.id) : undefined
        if (height !== undefined) opened.set(place, height)
      }
    }
    return { count: entries.length, rowHeight, opened }
  }, [entries, rowHeight, expanded, openedHeights])
  const rowWindow = useRowWindow({ scrollBox, body, heights, isOn: hasOneHeight })
  const { search, searchMatchMode, anyOf, columnFilters, layeredFilters, sort, page } = query.state
  // A string compares by value, so a new draw with the same filters is still the same question.
  // The page counts only with numbered pages; otherwise 0 stands there, and a change of `page`
  // alone is no new question.
  const question = JSON.stringify([
    ...[search, searchMatchMode, anyOf, columnFilters, layeredFilters, sort, grouping.columnIds],
    settings.pagination === 'numbered' ? page : 0,
  ])
  useScrollAnchor({
    scrollBox,
    body,
    entries,
    heights: hasOneHeight ? heights : undefined,
    question,
    isSettling: table.rows.isSettling,
  })

  // The row that has the keyboard, or an open editor, stays drawn wherever the others are. So do those that are opened out:
  // what somebody has written below them would else be gone.
  const [focusedKey, setFocusedKey] = useState<string>()
  const editedId = useStored(edits.request, (request) => request?.rowId)
  // The places come out in rising order, as the entries are walked from the top. With the focus at
  // place 40 and an expanded row at place 7, it gives 7 and 40. The walk is spared when there is
  // nothing to keep.
  const kept = useMemo(
    () =>
      focusedKey === undefined && editedId === undefined && expanded.size === 0
        ? []
        : entries.flatMap((entry, place) =>
            entry.key === focusedKey || (entry.kind === 'row' && (entry.id === editedId || expanded.has(entry.id)))
              ? place
              : [],
          ),
    [entries, focusedKey, editedId, expanded],
  )
  // Focus inside a cell counts for its row, since `closest` climbs from the target. A target
  // outside any element with a row key clears the kept key.
  const follow = ({ target }: FocusEvent) => {
    const row = target instanceof Element ? target.closest<HTMLElement>('[data-orvek-row-key]') : null
    setFocusedKey(row?.dataset.orvekRowKey)
  }

  const keys = useRowKeys({ body, entries, reveal: rowWindow.reveal })
  // There is no list of dependencies, so the handle is made anew with each draw and `reveal` sees
  // the entries and the range of the latest one.
  useImperativeHandle(ref, () => ({
    reveal({ rowId, fieldName }) {
      const place = entries.findIndex((entry) => entry.kind === 'row' && entry.id === rowId)
      if (place === -1) return
      // The range excludes its end: from 20 to 50, place 49 is inside and 50 is not. The row has
      // to be drawn before the next line looks for its cell in the document; if it isn't found,
      // nothing scrolls.
      if (place < rowWindow.range.from || place >= rowWindow.range.to) rowWindow.reveal(place)
      // An id may hold quotes or brackets, which would break the selector unescaped. The column is
      // compared in code afterwards and needs no escaping.
      const cells = body.current?.querySelectorAll<HTMLElement>(`[data-row-id="${CSS.escape(rowId)}"] > td`)
      const cell = [...(cells ?? [])].find(({ dataset }) => dataset.orvekTableColumnId === fieldName)
      cell?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
    },
  }))
  const bodyRef = useMergedRefs(body, keepOneTabStop)
  // The store has to stay the same object, or everything that reads the context would be drawn
  // again with each draw of the body.
  const openedStore = useMemo(
    () => ({
      // A height that is already known returns the same map, so React has no change to draw. A new
      // one needs a copy, because `heights` is only worked out again when the map is another
      // object.
      set: (id: string, height: number) =>
        setOpenedHeights((before) => (before.get(id) === height ? before : new Map(before).set(id, height))),
    }),
    [],
  )

  // This return must stay below all hooks, since React needs the same hooks in the same order
  // whether or not there are entries.
  if (entries.length === 0) return rows.isPending ? <LoadingBody rowHeight={rowHeight} /> : <EmptyBody />

  // Only the columns in `basis` are listed, so `cellClassName` isn't asked about the others.
  const drawnIds = basis.columns.map((column) => columnId(column))
  // `place` counts all entries with the group heads, `index` is the row's own number. The aria
  // index starts at 1 and the head takes that, hence the 2: with 50 rows before and place 3 it is
  // 55. Stripes go by `index`.
  const drawEntry = (entry: RowEntry<unknown>, place: number) => {
    if (entry.kind === 'group') return <GroupEntry key={entry.key} entry={entry} />
    const { key, id, row, index, level } = entry
    const drawn = (
      <BodyRow
        key={key}
        entryKey={key}
        id={id}
        row={row}
        index={index}
        // The first is that of the head.
        ariaRowIndex={rows.countBefore + place + 2}
        level={level}
        opens={opensRow(table, row)}
        isSelectable={selection.isSelectable(row)}
        isStriped={settings.zebra === true && index % 2 === 1}
        className={settings.rowClassName?.(row, index)}
        cellClasses={
          settings.cellClassName && cellClassesOf(drawnIds, (column) => settings.cellClassName?.(row, column, index))
        }
      />
    )
    // The key sits on a Fragment because what the wrapper returns need not carry one.
    return settings.rowWrapper ? <Fragment key={key}>{settings.rowWrapper(row, drawn)}</Fragment> : drawn
  }
  // Each entry needs its place in the whole list, not in its stretch: the third entry of a stretch
  // from 40 is at place 42. The cell of a gap spans the full row and holds the height of what is
  // left out, which keeps the scroll length.
  return (
    <OpenedHeightsProvider value={openedStore}>
      <tbody
        ref={bodyRef}
        data-orvek-rows-of-one-height={hasOneHeight ? '' : undefined}
        onFocus={follow}
        onBlur={({ relatedTarget, currentTarget }) => {
          // In another window, the person comes back to where they were.
          if (document.hasFocus() && !currentTarget.contains(relatedTarget)) setFocusedKey(undefined)
        }}
        onKeyDownCapture={keys}
      >
        {stretchesOf(heights, rowWindow.range, kept).flatMap((stretch) =>
          stretch.kind === 'gap' ? (
            <tr key={`gap ${stretch.from}`} aria-hidden data-orvek-row-gap="">
              <td colSpan={cellsInRow(basis)} style={{ height: stretch.height }} />
            </tr>
          ) : (
            entries.slice(stretch.from, stretch.to).map((entry, place) => drawEntry(entry, stretch.from + place))
          ),
        )}
      </tbody>
    </OpenedHeightsProvider>
  )
}
