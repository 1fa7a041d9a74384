/*
 * Measures the rows in the DOM and returns a lookup from a row's id to what is cut off in it.
 * Measuring runs before paint whenever the ids change, and again when the root is resized. Rows
 * not measured yet count as uncut.
 */
import { type RefObject, useLayoutEffect, useState } from 'react'
import { isSameOverflow, layOutAnswers, measureOverflow, NOTHING_CUT, type RowOverflow } from './row-measures'

/** Lays the rows' answers out, and tells what of a row is cut off. */
export function useRowOverflow(
  root: RefObject<HTMLElement | null>,
  rows: readonly { readonly id: string }[],
): (id: string) => RowOverflow {
  const [overflows, setOverflows] = useState<ReadonlyMap<string, RowOverflow>>(new Map())
  // A joined string compares by content, so a new array with the same ids doesn't restart the
  // observer.
  const ids = rows.map(({ id }) => id).join('\0')
  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows are measured anew.
  useLayoutEffect(() => {
    const element = root.current
    if (!element) return
    let lastWidth = -1
    const measure = () => {
      // The answers are laid out again only on a new width; -1 matches no real width, so the first
      // pass lays them out.
      if (element.clientWidth !== lastWidth) layOutAnswers(element)
      lastWidth = element.clientWidth
      if (element.clientHeight > 0 && element.clientHeight < 40) element.setAttribute('data-sd-flow', '')
      const found = new Map(
        [...element.querySelectorAll('[data-row]')].map((row) => [
          row.getAttribute('data-row') ?? '',
          measureOverflow(row),
        ]),
      )
      // Handing back the old map when nothing changed spares a render.
      setOverflows((before) => ([...found].every(([id, cut]) => isSameOverflow(before.get(id), cut)) ? before : found))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [root, ids])
  return (id) => overflows.get(id) ?? NOTHING_CUT
}
