import { CALLOUT_MARKER, CALLOUT_TYPES, calloutTypeOf } from '@quendal/rich-content/syntax/callouts'
import { element } from './elements'
import type { SkinClasses } from './skins'

export const DEEPEST = 8
const MARKS = /^(?:> ?)+/

/** The HTML in so many quotes. */
export const inQuotes = (html: string, depth: number, { blockquote }: SkinClasses): string =>
  Array.from({ length: Math.min(depth, DEEPEST) }).reduce<string>(
    (content) => element('blockquote', blockquote, content),
    html,
  )

/** The first line of a quote that is a callout says its title. */
export function titled(line: string, skin: SkinClasses): string {
  const [marker = '', name = ''] = CALLOUT_MARKER.exec(line) ?? []
  const type = calloutTypeOf(name)
  return type ? element('strong', skin.strong, line.slice(marker.length).trim() || CALLOUT_TYPES[type].title) : line
}

function quoted(line: string, skin: SkinClasses, isFirst: boolean): string {
  const marks = MARKS.exec(line)?.[0]
  if (marks === undefined) return line
  const written = line.slice(marks.length)
  const content = isFirst ? titled(written, skin) : written
  return content.trim() === '' ? '' : inQuotes(content, marks.replaceAll(' ', '').length, skin)
}

/** Each line of a quote is an element of its own. */
export const renderQuotes = (text: string, skin: SkinClasses): string =>
  text
    .split('\n')
    .map((line, index, lines) => quoted(line, skin, !lines[index - 1]?.startsWith('>')))
    .join('\n')
