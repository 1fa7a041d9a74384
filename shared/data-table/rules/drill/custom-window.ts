// A window that somebody writes: two times as the clocks of the table's zone show them.
import { momentReader, tableZone } from '@quendal/data-table/rules/columns/moments'
import { boundText } from '@quendal/data-table/rules/filters/edit-filters'
import { customWindowEnd, windowRange } from './windows'

interface WindowTexts {
  readonly from: string
  readonly to: string
}

/** The present window as texts to begin with. */
export function textsOfWindow(window: string | null | undefined, zone = tableZone()): WindowTexts {
  const range = windowRange(window, Date.now(), zone)
  const momentOf = momentReader(zone)
  const textOf = (end: string | undefined) => {
    const moment = momentOf(end)
    return moment === undefined ? '' : boundText(new Date(moment).toISOString(), zone)
  }
  return { from: textOf(range?.from), to: textOf(range?.to) }
}

/** The window that the texts mean, or why they mean none. */
export function windowOfTexts(
  { from, to }: WindowTexts,
  zone = tableZone(),
): { readonly window: string } | { readonly refusal: string } {
  const [start, end] = [from, to].map(momentReader(zone))
  if (start === undefined || end === undefined) return { refusal: 'Pick both ends.' }
  if (end <= start) return { refusal: 'The end must come after the start.' }
  return { window: [start, end].map((moment) => customWindowEnd(new Date(moment))).join('..') }
}
