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

/** What "January 2027", "5 January", "January", "2027年1月" and "1月5日" lack to be days. A leap year has them all. */
const COMPLETED: readonly ((text: string) => string)[] = [
  (text) => `1 ${text}`,
  (text) => `${text} 2028`,
  (text) => `1 ${text} 2028`,
  (text) => `${text}1日`,
  (text) => `2028年${text}`,
]

/** Nothing for a column of other words. Among its months may stand a "Total". */
function monthsInColumn(texts: readonly string[]): readonly (number | null)[] | undefined {
  const filled = texts.map((text) => text.trim()).filter(Boolean)
  const isWritten = (text: string) => /\p{Nd}/u.test(text)
  const isTold = filled.some(isWritten) ? isWritten : Boolean
  for (const complete of COMPLETED) {
    const isMonth = (text: string) => typeof momentsInColumn([complete(text)])?.[0] === 'number'
    if (!filled.filter(isTold).slice(0, 2).some(isMonth)) continue
    const moments = momentsInColumn(texts.map((text) => (isTold(text.trim()) ? complete(text.trim()) : '')))
    const count = moments?.filter((moment) => moment !== null).length ?? 0
    if (count > 2 * (filled.length - count)) return moments
  }
  return undefined
}

/** The numbers by which the cells of a column are sorted, which are the moments of dates and times; none for other texts. */
export const sortNumbers = (texts: readonly string[]): readonly (number | null)[] =>
  momentsInColumn(texts) ?? timesInColumn(texts) ?? monthsInColumn(texts) ?? parseColumnNumbers(texts)
