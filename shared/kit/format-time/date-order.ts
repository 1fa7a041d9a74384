import { nullIfThrown } from '../null-if-thrown'
import { displayLocale } from './display-settings'

export type DateOrder = 'mdy' | 'dmy' | 'ymd'

const ORDERS: readonly DateOrder[] = ['mdy', 'dmy', 'ymd']

/** In which order people write day, month and year there. */
export function dateOrderOf(locale: string = displayLocale()): DateOrder {
  const parts = nullIfThrown(() =>
    new Intl.DateTimeFormat(locale, { year: 'numeric', month: '2-digit', day: '2-digit' }).formatToParts(0),
  )
  const letters = parts?.flatMap(({ type }) => (['day', 'month', 'year'].includes(type) ? type[0] : []))
  return ORDERS.find((order) => order === letters?.join('')) ?? 'mdy'
}
