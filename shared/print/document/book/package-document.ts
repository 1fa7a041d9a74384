/*
 * Writes the package document of a book: its metadata, the manifest of the items passed in, and
 * the spine, which names those marked as read in the same order. Settings and identifier are
 * escaped, but the fields of the items go in unchanged, so callers must pass values that need no
 * escaping.
 */
import { escapeHtml } from '@quendal/kit/escape-html'
import type { DocumentSettings } from '../settings/document-settings'

export interface BookItem {
  readonly id: string
  readonly href: string
  readonly type: string
  readonly properties?: string
  /** Whether it is among the pages that are read one after the other. */
  readonly isRead?: boolean
}

const MONTH_DAY_YEAR = /^(?:\p{L}+ \d{1,2},? \d{4}|\d{1,2} \p{L}+ \d{4})$/u
const YEAR_MONTH_DAY = /^\d{4}-\d{2}-\d{2}$/
const twoDigits = (number: number) => String(number).padStart(2, '0')

/** Books take no other form of a date. A date in words that can't be read is left out. */
export function bookDate(date = ''): string | undefined {
  const isWords = MONTH_DAY_YEAR.test(date)
  const day = isWords || YEAR_MONTH_DAY.test(date) ? new Date(date) : undefined
  // "2026-13-01" has the right shape but no such month, so it ends here as an invalid date.
  if (!day || Number.isNaN(day.getTime())) return undefined
  // A date in words is parsed as local midnight, so the local parts are read back; going through
  // UTC could give the day before. A date in digits already has the wanted form.
  return isWords ? `${day.getFullYear()}-${twoDigits(day.getMonth() + 1)}-${twoDigits(day.getDate())}` : date
}

/**
 * EPUB wants this time in whole seconds: 10:00:00.500Z becomes 10:00:00Z. An invalid date throws.
 */
const withoutFractions = (time: Date) => time.toISOString().replace(/\.\d+/, '')

/** The book's record of itself and its files. */
export function packageDocument(
  { title = 'Document', author, date, lang }: DocumentSettings,
  items: readonly BookItem[],
  { identifier, now }: { readonly identifier: string; readonly now: Date },
): string {
  const day = bookDate(date)
  const manifest = items.map(({ id, href, type, properties }) => {
    const extra = properties ? ` properties="${properties}"` : ''
    return `<item id="${id}" href="${href}" media-type="${type}"${extra}/>`
  })
  return [
    '<?xml version="1.0" encoding="UTF-8"?>',
    `<package xmlns="http://www.idpf.org/2007/opf" version="3.0" unique-identifier="bookid" xml:lang="${escapeHtml(lang)}">`,
    '<metadata xmlns:dc="http://purl.org/dc/elements/1.1/">',
    `<dc:identifier id="bookid">${escapeHtml(identifier)}</dc:identifier>`,
    `<dc:title>${escapeHtml(title)}</dc:title>`,
    `<dc:language>${escapeHtml(lang)}</dc:language>`,
    ...(author ? [`<dc:creator>${escapeHtml(author)}</dc:creator>`] : []),
    ...(day ? [`<dc:date>${day}</dc:date>`] : []),
    `<meta property="dcterms:modified">${withoutFractions(now)}</meta>`,
    '</metadata>',
    '<manifest>',
    ...manifest,
    '</manifest>',
    '<spine>',
    ...items.filter(({ isRead }) => isRead).map(({ id }) => `<itemref idref="${id}"/>`),
    '</spine>',
    '</package>',
  ].join('\n')
}
