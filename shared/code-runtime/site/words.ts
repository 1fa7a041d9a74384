import { clsx } from 'clsx'
import { formatPageValue } from '../stored-page'

/** Joins class names, as page files do it: an earlier class is never dropped. */
export const cn = clsx

const formatted = (format: string, ...values: unknown[]) => formatPageValue(format, values, new Date())

export const fmt = {
  date: (value: unknown) => formatted('date', value),
  number: (value: unknown) => formatted('number', value),
  money: (value: unknown, currency?: unknown) => formatted('money', value, currency),
  relative: (value: unknown) => formatted('relative', value),
  year: () => formatted('year'),
}
