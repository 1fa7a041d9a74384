import { element } from './elements'
import type { SkinClasses } from './skins'

const DEEPEST = 8
const MARKS = /^(?:> ?)+/

/** The HTML in so many quotes. */
export const inQuotes = (html: string, depth: number, { blockquote }: SkinClasses): string =>
  Array.from({ length: Math.min(depth, DEEPEST) }).reduce<string>(
    (content) => element('blockquote', blockquote, content),
    html,
  )

function quoted(line: string, skin: SkinClasses): string {
  const marks = MARKS.exec(line)?.[0]
  if (marks === undefined) return line
  const content = line.slice(marks.length)
  return content.trim() === '' ? '' : inQuotes(content, marks.replaceAll(' ', '').length, skin)
}

/** Each line of a quote is an element of its own. */
export const renderQuotes = (text: string, skin: SkinClasses): string =>
  text
    .split('\n')
    .map((line) => quoted(line, skin))
    .join('\n')
