// What a model thought aloud, between tags of its own. It stands in italics and apart from the answer.

import { fenceLineRoles, findCodeRanges } from '@quendal/rich-content/code-ranges'
import { REASONING_TAGS } from '@quendal/rich-content/tag-names'
import { codeAt } from '@quendal/rich-content/thinking/tags'

const TAG = new RegExp(`(?:<|&lt;)(/?)(${[...REASONING_TAGS].join('|')})(?:>|&gt;)`, 'g')
const FORMULA = /(\$\$.*?\$\$|\\\[.*?\\\])/s
/** The marks of lists, quotes and headings, and the words behind them. A row of a table has none that could be wrapped. */
const WORDS = /^([ \t]*(?:(?:>|[-+*]|\d{1,9}[.)]|#{1,6})[ \t]+)*)([^|\s][^|]*)$/

function inItalics(thought: string): string {
  const roles = fenceLineRoles(thought)
  const lines = thought.split('\n').map((line, index) => {
    const [, marks = '', words = ''] = WORDS.exec(line) ?? []
    return roles[index] === 'prose' && /[\p{L}\p{N}]/u.test(words) ? `${marks}<i>${words}</i>` : line
  })
  return lines.join('\n').replaceAll('</i>\n<i>', '\n')
}

export function thoughtsInItalics(text: string): string {
  if (text.search(TAG) === -1) return text
  const code = findCodeRanges(text)
  const parts: string[] = []
  let copied = 0
  let open: { readonly name: string; readonly start: number; readonly end: number } | undefined
  for (const { 0: tag, 1: slash, 2: name = '', index } of text.matchAll(TAG)) {
    if (codeAt(code, index)) continue
    if (slash === '') open ??= { name, start: index, end: index + tag.length }
    else if (open?.name === name) {
      const thought = text.slice(open.end, index)
      const drawn = thought
        .trim()
        .split(FORMULA)
        .map((part, place) => (place % 2 === 1 ? part : inItalics(part)))
      parts.push(text.slice(copied, open.start), thought.includes('\n') ? `\n\n${drawn.join('')}\n\n` : drawn.join(''))
      copied = index + tag.length
      open = undefined
    }
  }
  return parts.join('') + text.slice(copied)
}
