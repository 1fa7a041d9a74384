// HTML whose closing tags are still to come.

import { findCodeRanges } from '../code-ranges'
import { scanFences } from '../code-ranges/fence-scan'
import { isHtmlBlockStart } from '../html-blocks'
import { indentWidth } from '../indents'
import { createLineContext } from '../line-context'
import { isBlockBasicTag } from '../tag-names'
import { codeAt } from '../thinking/tags'
import { isInFence, lastLineStart } from './places'

/** Whether the text ends in a block of HTML, where marks of markdown are only signs. */
export function endsInHtml(text: string): boolean {
  if (!text.includes('<')) return false
  const start = lastLineStart(text)
  const line = text.slice(start)
  const lines = text.split('\n')
  const isHtml =
    (indentWidth(line) < 4 && isHtmlBlockStart(line.trim())) ||
    createLineContext().htmlStateAt(lines, lines.length - 1).open !== undefined
  return isHtml && !isInFence(text, start)
}

const LONE_TAG = /^ {0,3}<(\/?)([A-Za-z][\w-]*)(?:\s[^<>]*)?>(?:[ \t]*|<summary>.*)$/gm
const WITHOUT_END = new Set(['hr', 'col', 'br', 'img'])
const FENCE_SIGNS = /`{3,}|~{3,}/

/**
 * Closes the elements around markdown that is still arriving, such as `<details>`: it stands in them from its first letter
 * on, and doesn't move there in the end.
 */
export function closeElements(text: string): string {
  if (!text.includes('<')) return text
  const code = findCodeRanges(text)
  const open: string[] = []
  for (const { 0: tag, 1: slash, 2: name = '', index } of text.matchAll(LONE_TAG)) {
    if (!isBlockBasicTag(name) || WITHOUT_END.has(name.toLowerCase()) || codeAt(code, index)) continue
    const behind = text.slice(index + tag.length)
    if (slash !== '') open.splice(open.lastIndexOf(name.toLowerCase()), open.includes(name.toLowerCase()) ? 1 : 0)
    else if (/\n[ \t]*\n\s*\S/.test(behind)) open.push(name.toLowerCase())
  }
  if (open.length === 0) return text
  const { fences, endsInFence } = scanFences(text)
  const signs = endsInFence ? FENCE_SIGNS.exec(text.slice(fences.at(-1)?.start))?.[0] : undefined
  const closers = open.toReversed().map((name) => `\n\n</${name}>`)
  return `${text}${signs ? `\n${signs}` : ''}${closers.join('')}`
}
