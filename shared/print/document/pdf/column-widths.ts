import type { TableBlock, TableCell } from '../tree/document-tree'
import { lonePicture } from '../tree/parts'
import { plainText } from '../tree/plain-text'

/** Times the size of the letters. */
const LETTER = { usual: 0.64, wide: 0.95, narrow: 0.34 }
const countOf = (text: string, letters: RegExp) => text.match(letters)?.length ?? 0

/**
 * About how wide a text becomes in a program whose fonts nobody knows, in sizes of its letters. They are taken for bold, since
 * any cell may hold some that are.
 */
export function widthElsewhere(text: string): number {
  const [wide, narrow] = [countOf(text, /[mwMW%@\u1100-\uffff]/g), countOf(text, /[ijltfrI1.,:;!'|() ]/g)]
  return (text.length - wide - narrow) * LETTER.usual + wide * LETTER.wide + narrow * LETTER.narrow
}

interface TableTexts {
  readonly header: readonly string[]
  readonly rows: readonly (readonly string[])[]
}

/** As wide as a picture likes to be in a column, whatever it is called. */
export const PICTURE_WIDTH = 'M'.repeat(8)
const cellText = (cell: TableCell) => (lonePicture(cell) ? PICTURE_WIDTH : plainText(cell))

export const tableTexts = ({ header, rows }: TableBlock): TableTexts => ({
  header: header.map(cellText),
  rows: rows.map((row) => row.map(cellText)),
})

const UNIT = /[€$£¥%]|(?:[kmc]?[gm]|[mc]?l|kWh|h|min)(?!\p{L})/u
const INSIDE_AMOUNT = new RegExp(`(?<=\\d) (?=${UNIT.source}|× \\d)|(?<=\\d ×) (?=\\d)`, 'gu')

/** A price stays in one line with its sign, and a quantity with its unit, as in "6 × 1.5 l". */
export const withWholeAmounts = (text: string): string => text.replaceAll(INSIDE_AMOUNT, '\u00a0')

const wordsOf = (text: string) => withWholeAmounts(text).split(/[^\S\u00a0]+/)

/** No single word may take more of the table. */
const WIDEST_WORD = 0.35
/** A word of so many letters may be broken sooner than the letters of a whole table become small. */
const LONGEST_WHOLE_WORD = 12
/** Longer ones are addresses and the like. */
const LONGEST_WORD = 24
/** An amount with its currency, a barcode, a phone number: in two lines, nobody reads it right. */
const NUMBER = /^\p{L}{0,3}\P{L}+$/u
/** Letters may become so much smaller, as a part of the usual ones, for the sake of long words. */
const SLIGHTLY_SMALLER = 0.8
/** A column that is exactly as wide as its word may still break it. */
const ALMOST_ALL = 0.99
/** Smaller letters than this part of the usual ones are read by nobody. */
const SMALLEST_SCALE = 0.6

/** Whether no word of the text is so long that it may be broken. */
export const hasWholeWords = (text: string): boolean =>
  wordsOf(text).every((word) => word.length <= (NUMBER.test(word) ? LONGEST_WORD : LONGEST_WHOLE_WORD))

const sumOf = (numbers: readonly number[]) => numbers.reduce((sum, number) => sum + number, 0)

/** The letters that a table needs so that no number or word in it is broken, as a part of the usual ones. */
export function letterScale(
  { header, rows }: TableTexts,
  width: number,
  measure: (text: string, isHeader: boolean) => number,
  padding: number,
): number {
  const [beginnings, words]: [number[], number[]] = [[], []]
  for (const [index, row] of [header, ...rows].entries()) {
    for (const [column, text] of row.entries()) {
      for (const word of wordsOf(text)) {
        const beginning = measure(word.slice(0, LONGEST_WHOLE_WORD), index === 0)
        const whole = word.length > LONGEST_WORD ? beginning : measure(word, index === 0)
        beginnings[column] = Math.max(beginnings[column] ?? 0, NUMBER.test(word) ? whole : beginning)
        words[column] = Math.max(words[column] ?? 0, whole)
      }
    }
  }
  const room = ALMOST_ALL * (width - words.length * padding)
  const scaleFor = (widest: readonly number[]) => Math.min(1, room / Math.max(1, sumOf(widest)))
  const forBeginnings = Math.max(SMALLEST_SCALE, Math.min(SLIGHTLY_SMALLER, scaleFor(beginnings)))
  return Math.max(forBeginnings, scaleFor(words))
}

/** The widths in a narrower room. The widest give way first, since a long word is broken with less harm than a number. */
function squeezed(widths: readonly number[], room: number): number[] {
  let left = room
  const narrowestFirst = widths
    .map((width, column) => ({ width, column }))
    .sort((one, other) => one.width - other.width)
  const given: number[] = []
  for (const [index, { width, column }] of narrowestFirst.entries()) {
    const share = Math.min(width, left / (widths.length - index))
    given[column] = share
    left -= share
  }
  return given
}

/** How wide each column of a table becomes, so that all of them fill the width. Paddings are within. */
export function tableColumnWidths(
  { header, rows }: TableTexts,
  width: number,
  measure: (text: string, isHeader: boolean) => number,
  padding = 10,
): number[] {
  const columns = Math.max(1, header.length, ...rows.map((row) => row.length))
  const texts = [header, ...rows]
  const widest = (column: number, of: (text: string) => readonly string[]) =>
    Math.max(0, ...texts.flatMap((row, index) => of(row[column] ?? '').map((text) => measure(text, index === 0))))
  const all = Array.from({ length: columns }, (_, column) => column)
  const least = all.map((column) => Math.min(widest(column, wordsOf), WIDEST_WORD * width) + padding)
  const most = all.map((column) => widest(column, (text) => [text]) + padding)
  const [leastSum, mostSum] = [sumOf(least), sumOf(most)]
  if (mostSum <= width) return most.map((one) => one + (width - mostSum) / columns)
  if (leastSum >= width) return squeezed(least, width)
  const share = (width - leastSum) / (mostSum - leastSum)
  return least.map((one, column) => one + ((most[column] ?? one) - one) * share)
}
