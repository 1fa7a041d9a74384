import { plainTime } from './plain-date'

/** "14h30" and "9 Uhr" are times too. */
const TIME = /^(\d{1,2})(?:[:h]?(\d{2})|h)?(?:([ap])m?|uhr)?$/

/** The time of day that a person means by such a text, as "HH:MM"; null when it says none. */
export function parseTypedTime(text: string): string | null {
  const typed = plainTime(text).replace(/[\s.]/g, '').toLowerCase()
  if (typed === 'noon') return '12:00'
  if (typed === 'midnight') return '00:00'
  const [matched, hours = '', minutes = '00', half] = TIME.exec(typed) ?? []
  const hour = Number(hours)
  if (!matched || Number(minutes) > 59 || (half ? hour < 1 || hour > 12 : hour > 23)) return null
  const onTheDay = half ? (hour % 12) + (half === 'p' ? 12 : 0) : hour
  return `${String(onTheDay).padStart(2, '0')}:${minutes}`
}
