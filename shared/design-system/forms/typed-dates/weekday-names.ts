import { gregorianFormat } from './locale'

const dateOf = (weekday: number) => new Date(Date.UTC(2024, 2, 3 + weekday))

export const weekdayFullName = (weekday: number, locale?: string): string =>
  gregorianFormat(locale, { weekday: 'long' }).format(dateOf(weekday))

const firstTwo = (name: string): string =>
  Array.from(new Intl.Segmenter().segment(name), ({ segment }) => segment)
    .slice(0, 2)
    .join('')

/** Where the short names nearly all begin alike, as in Arabic and Hebrew, the narrow ones stand for them. */
export function weekdayTwoLetters(weekday: number, locale?: string): string {
  const namesOf = (length: 'short' | 'narrow') =>
    [0, 1, 2, 3, 4, 5, 6].map((day) => gregorianFormat(locale, { weekday: length }).format(dateOf(day)))
  const [short, narrow] = [namesOf('short').map(firstTwo), namesOf('narrow')]
  const names = new Set(narrow).size > new Set(short).size ? narrow : short
  return names[weekday] ?? ''
}
