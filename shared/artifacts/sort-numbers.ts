import { parseTypedTime } from '@quendal/design-system/typed-dates'
import { momentsInColumn } from '@quendal/design-system/written-dates'
import { parseColumnNumbers } from '@quendal/rich-content/figures/table-chart'

const HALF_DAY = /(?<=\d ?)[ap]\.? ?m\b/i

/** When it begins, for "2:30 PM" and "1:00–2:30 PM" alike. "11:00–1:00 PM" begins in the morning. */
function beginningOf(time: string): string | null {
  const [from = '', until = ''] = time.split(/[–—-]/)
  const [half = ''] = HALF_DAY.exec(until) ?? []
  const inSameHalf = half && parseTypedTime(from + half)
  return inSameHalf && inSameHalf < (parseTypedTime(until) ?? '') ? inSameHalf : parseTypedTime(from)
}

/** Nothing for a column without "PM": other times are in their order as texts. */
function timesInColumn(texts: readonly string[]): readonly (number | null)[] | undefined {
  if (!texts.some((text) => HALF_DAY.test(text))) return undefined
  return texts.map((text) => {
    const time = beginningOf(text)
    return time === null ? null : Number(time.replace(':', ''))
  })
}

/** The numbers by which the cells of a column are sorted, which are the moments of dates and times; none for other texts. */
export const sortNumbers = (texts: readonly string[]): readonly (number | null)[] =>
  momentsInColumn(texts) ?? timesInColumn(texts) ?? parseColumnNumbers(texts)
