import { tabStopsIn } from '@quendal/design-system/focusable'
import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import type { ControlRow } from '../../editors/definition'

type RowPart = 'fields' | 'up' | 'down' | 'remove'

interface Wish {
  readonly index: number
  readonly part: RowPart
  /** Had the keyboard when the wish was made. Whoever went elsewhere since is left there. */
  readonly from: Element | null
}

/** Nothing while the row isn't drawn. */
const rowAt = (list: Element | null, index: number) =>
  list?.querySelector(`:scope > * > [data-control-row="${index}"]`) ?? undefined

/** Gives the keyboard to a part of the row, else to what adds a row. */
function focusRow(list: Element | null, index: number, part: RowPart): void {
  const row = rowAt(list, index)
  const wanted = row?.querySelector<HTMLElement>(`:scope > [data-row-buttons] > [data-row-button=${part}]`)
  const adding = list?.closest('[data-control-rows]')?.querySelector<HTMLElement>(':scope > [data-control-add-row]')
  const target = wanted ?? (row && tabStopsIn(row)[0]) ?? adding
  target?.focus()
  // A new row's name is there to be replaced.
  if (part === 'fields' && target instanceof HTMLInputElement) target.select()
}

/** Lets the keyboard stay with a row that moves, and go to the neighbour of one that leaves. */
export function useRowFocus(list: RefObject<HTMLElement | null>, rows: readonly ControlRow[]) {
  const wish = useRef<Wish>(undefined)
  const [wantedIndex, setWantedIndex] = useState<number>()
  const lastIndex = rows.length - 1
  // biome-ignore lint/correctness/useExhaustiveDependencies: a wish waits for the changed rows, and for its row to be drawn.
  useLayoutEffect(() => {
    const { index = 0, part = 'fields', from } = wish.current ?? {}
    const focused = document.activeElement
    const nextIndex = Math.min(index, lastIndex)
    if (wish.current && (focused === from || focused === document.body)) {
      if (nextIndex >= 0 && !rowAt(list.current, nextIndex)) return setWantedIndex(nextIndex)
      focusRow(list.current, nextIndex, part)
    }
    wish.current = undefined
    setWantedIndex(undefined)
  }, [rows, wantedIndex])
  return {
    /** The row that has to be drawn, since it is to get the keyboard. */
    wantedIndex,
    /** Gives the keyboard to a part of the row once the rows have changed. */
    focusNext(index: number, part: RowPart): void {
      wish.current = { index, part, from: document.activeElement }
    },
    focusNow: (index: number, part: RowPart) => focusRow(list.current, Math.min(index, lastIndex), part),
  }
}
