import type { FenceLineRole } from '@quendal/rich-content/code-ranges'
import { isHtmlBlockTagName } from '@quendal/rich-content/html-blocks'
import { isThematicBreak } from '@quendal/rich-content/thematic-break'

/** The lines of each paragraph of a note. */
export type NoteParagraphs = readonly (readonly string[])[]

const DEFINITION = /^ {0,3}\[\^([^\s\]]+)\]:[ \t]?(.*)$/
const INDENTED = /^(?: {4}|\t)/
const INDENTED_TEXT = /^(?: {4}|\t)\s*\S/

const BLOCK = /^ {0,3}(?:(?:[-+*]|\d{1,9}[.)])\s|>|#{1,6}\s|\||```|~~~|\[\^[^\s\]]+\]:)/
const DECLARATION = /^<(?:!--|\?|![a-z]|!\[CDATA\[)/i
const TAG_START = /^<(\/?)([a-z][\w-]*)/i
const RAW_TAGS = new Set(['script', 'pre', 'style', 'textarea'])

/** Whether the line begins something else, rather than to go on with the note above it. */
function isFootnoteBlockStart(line: string): boolean {
  const text = line.trim()
  const [, slash, name = ''] = TAG_START.exec(text) ?? []
  const closesRawText = slash === '/' && RAW_TAGS.has(name.toLowerCase())
  return (
    BLOCK.test(line) || isThematicBreak(line) || DECLARATION.test(text) || (isHtmlBlockTagName(name) && !closesRawText)
  )
}

const isBlank = (line: string) => line.trim() === ''

/** Takes the notes out of the lines, by their labels in lower case. The first one of a label counts. */
export function takeFootnoteDefinitions(
  lines: string[],
  roles: readonly FenceLineRole[],
): ReadonlyMap<string, NoteParagraphs> {
  const definitions = new Map<string, NoteParagraphs>()
  const prose = (index: number) => (roles[index] === 'prose' ? lines[index] : undefined)
  for (let index = 0; index < lines.length; index++) {
    const [, label, first = ''] = DEFINITION.exec(prose(index) ?? '') ?? []
    if (label === undefined) continue
    const paragraphs = [[first]]
    lines[index] = ''
    let followsBlank = isBlank(first)
    for (let next = prose(index + 1); next !== undefined; next = prose(index + 1)) {
      const below = prose(index + 2)
      if (INDENTED.test(next) || (!isBlank(next) && !followsBlank && !isFootnoteBlockStart(next))) {
        paragraphs.at(-1)?.push(next)
      } else if (isBlank(next) && below !== undefined && INDENTED_TEXT.test(below)) paragraphs.push([])
      else break
      followsBlank = isBlank(next)
      index++
      lines[index] = ''
    }
    const filled = paragraphs.map((paragraph) => paragraph.map((line) => line.trim()).filter(Boolean))
    const name = label.toLowerCase()
    if (!definitions.has(name))
      definitions.set(
        name,
        filled.filter(({ length }) => length > 0),
      )
  }
  return definitions
}
