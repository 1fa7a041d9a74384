export interface ExactDate {
  readonly year: number
  /** From 1 on. */
  readonly month: number
  readonly day: number
}

const MONTHS = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec']
const MONTH = String.raw`(?<month>${MONTHS.join('|')})[a-z]*\.?`
const DAY = String.raw`(?<day>\d{1,2})(?:st|nd|rd|th)?`

/** The first that matches decides. */
const FORMS = [
  /^(?<year>\d{4})-(?<month>\d{2})-(?<day>\d{2})(?!\d)/,
  /^(?<month>\d{1,2})\/(?<day>\d{1,2})\/(?<year>\d{4})$/,
  new RegExp(String.raw`\b${MONTH}\s+${DAY},?\s+(?<year>\d{4})\b`, 'i'),
  new RegExp(String.raw`\b${DAY}\s+${MONTH},?\s+(?<year>\d{4})\b`, 'i'),
]

const monthOf = (written: string): number => Number(written) || MONTHS.indexOf(written.toLowerCase()) + 1

function isInCalendar({ year, month, day }: ExactDate): boolean {
  const date = new Date(Date.UTC(year, month - 1, day))
  return date.getUTCFullYear() === year && date.getUTCMonth() === month - 1 && date.getUTCDate() === day
}

/** The day that a text names; nothing for a year, a quarter or a day that doesn't exist. */
export function parseExactDate(text: string): ExactDate | undefined {
  const trimmed = text.trim()
  for (const form of FORMS) {
    const found = form.exec(trimmed)?.groups
    if (!found) continue
    const date = { year: Number(found.year), month: monthOf(found.month ?? ''), day: Number(found.day) }
    return isInCalendar(date) ? date : undefined
  }
  return undefined
}
