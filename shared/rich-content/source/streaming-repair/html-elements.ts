// HTML whose closing tags are still to come.

import { fenceSigns, findCodeRanges } from '../code-ranges'
import { scanFences } from '../code-ranges/fence-scan'
import { isHtmlBlockStart } from '../html-blocks'
import { indentWidth } from '../indents'
import { createLineContext } from '../line-context'
import { isBlockBasicTag } from '../tag-names'
import { codeAt } from '../thinking/tags'
import { lastLineStart } from './places'

/** Whether the text ends in a block of HTML, where marks of markdown are only signs. */
export function endsInHtml(arrived: string): boolean {
  if (!arrived.includes('<')) return false
  // What the next line belongs to isn't known yet.
  const text = /\S[ \t]*\n$/.test(arrived) ? arrived.slice(0, -1) : arrived
  const { fences, endsInFence } = scanFences(text)
  if (endsInFence) return false
  const line = text.slice(lastLineStart(text))
  // Tags in code above open nothing.
  const lines = text.slice(fences.at(-1)?.end).split('\n')
  return (
    (indentWidth(line) < 4 && isHtmlBlockStart(line.trim())) ||
    createLineContext().htmlStateAt(lines, lines.length - 1).open !== undefined
  )
}

const LONE_TAG = /^ {0,3}<(\/?)([A-Za-z][\w-]*)(?:\s[^<>]*)?>(?:[ \t]*|<summary>.*)$/gm
const WITHOUT_END = new Set(['hr', 'col', 'br', 'img'])

/** The line that closes the code at the end of the text, in the list or quote where that stands. */
function closingFence(text: string): string {
  const { fences, endsInFence } = scanFences(text)
  const fence = endsInFence ? fences.at(-1) : undefined
  if (!fence) return ''
  const signs = fenceSigns(fence.opener)
  const before = text.slice(fence.start, text.indexOf(signs, fence.start))
  return `\n${before.replace(/[^>\s]/g, ' ')}${signs}`
}

/**
 * Closes the elements around markdown that is still arriving, such as `<details>`: it stands in them from its first letter
 * on, and doesn't move there in the end.
 */
export function closeElements(text: string): string {
  if (!text.includes('<')) return text
  const code = findCodeRanges(text)
  const open: string[] = []
  for (const { 0: tag, 1: slash, 2: written = '', index } of text.matchAll(LONE_TAG)) {
    const name = written.toLowerCase()
    if (!isBlockBasicTag(name) || WITHOUT_END.has(name) || codeAt(code, index)) continue
    // A paragraph also ends where the next one begins.
    if (slash !== '' || name === 'p') open.splice(open.lastIndexOf(name), open.includes(name) ? 1 : 0)
    if (slash === '' && /\n[ \t\r]*\n\s*\S/.test(text.slice(index + tag.length))) open.push(name)
  }
  if (open.length === 0) return text
  const closers = open.toReversed().map((name) => `\n\n</${name}>`)
  return text + closingFence(text) + closers.join('')
}
