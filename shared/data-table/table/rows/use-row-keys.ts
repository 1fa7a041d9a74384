/*
 * Moves the keyboard focus through the entries by place, not by neighbours in the document, since
 * the next row may not be drawn. A key is turned into a place, that place is drawn if need be, and
 * then its element gets the focus. For a group, that is its toggle.
 */
import type { RowEntry } from '@quendal/data-table/rules/grouping/row-entries'
import { isImeKey } from '@quendal/kit/keys'
import type { KeyboardEvent, RefObject } from 'react'
import { useRowBasis } from './row-basis'

/** How many rows Page Up and Page Down go. */
const PAGE_ROWS = 12

/**
 * Steps stop at the ends: with 30 as the last place, Page Down from 25 gives 30, and Page Up from
 * 5 gives 0. Undefined means the key isn't for walking.
 */
function placeAfterKey(key: string, place: number, last: number): number | undefined {
  switch (key) {
    case 'ArrowDown':
      return Math.min(last, place + 1)
    case 'ArrowUp':
      return Math.max(0, place - 1)
    case 'PageDown':
      return Math.min(last, place + PAGE_ROWS)
    case 'PageUp':
      return Math.max(0, place - PAGE_ROWS)
    case 'Home':
      return 0
    case 'End':
      return last
    default:
      return undefined
  }
}

interface RowKeysOptions<Row> {
  body: RefObject<HTMLElement | null>
  entries: readonly RowEntry<Row>[]
  /** Draws a row that is out of view. */
  reveal(place: number): void
}

const GROUP_TOGGLE = '[data-orvek-table-group-toggle]'

/** The arrows walk over all rows, also over those that aren't drawn yet. Enter opens the one that has the keyboard. */
export function useRowKeys<Row>({ body, entries, reveal }: RowKeysOptions<Row>) {
  const { handlers } = useRowBasis<Row>()
  // Only direct children of the body are searched. An entry that isn't drawn gives nothing, which
  // is how the caller learns that it must be revealed.
  const elementOf = (entry: RowEntry<Row> | undefined) => {
    const rows = [...(body.current?.children ?? [])] as HTMLElement[]
    if (entry?.kind === 'row') return rows.find(({ dataset }) => dataset.orvekRowKey === entry.key)
    const head = rows.find(({ dataset }) => dataset.orvekTableGroupRow === entry?.group.key)
    return head?.querySelector<HTMLElement>(GROUP_TOGGLE)
  }
  return (event: KeyboardEvent<HTMLElement>) => {
    const { target, key } = event
    if (!(target instanceof HTMLElement) || isImeKey(event)) return
    if (event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return
    // Only the row itself or a group's toggle counts. Keys pressed in a field or button inside a
    // cell are left to it.
    const isRow = target.parentElement === body.current && target.dataset.orvekRowKey !== undefined
    if (!isRow && !target.matches(GROUP_TOGGLE)) return
    const { orvekRowKey, orvekTableGroupRow } = target.closest('tr')?.dataset ?? {}
    const place = entries.findIndex((entry) =>
      entry.kind === 'row' ? entry.key === orvekRowKey : entry.group.key === orvekTableGroupRow,
    )
    const entry = entries[place]
    // Enter on a toggle passes by here and keeps its usual effect on a button. A held key is
    // swallowed but doesn't open the row again.
    if (isRow && key === 'Enter' && entry?.kind === 'row') {
      event.preventDefault()
      if (!event.repeat) handlers.current.openRow(entry.row)
      return
    }
    const next = place === -1 ? undefined : placeAfterKey(key, place, entries.length - 1)
    if (next === undefined) return
    // This also happens at the ends, where the place stays the same, so the page doesn't scroll
    // under the focus.
    event.preventDefault()
    event.stopPropagation()
    // `reveal` has to draw the row before it returns, as the element is looked up again right
    // after. If it is still missing, the focus stays where it was.
    if (!elementOf(entries[next])) reveal(next)
    const element = elementOf(entries[next])
    element?.focus({ preventScroll: true })
    element?.closest('tr')?.scrollIntoView({ block: 'nearest' })
  }
}
