import { fenceLineRoles } from '@quendal/rich-content/code-ranges'
import { calloutTypeOf } from './callouts'
import { isLayoutName } from './directives'

const HEADER = /^(!!!|\?\?\?\+?)[ \t]*([A-Za-z][\w-]*)(?:[ \t]+(\S.*?))?[ \t]*$/
const BODY_INDENT = /^(?:\t| {2,4})/
const DIRECTIVE_WITH_TITLE =
  /^([ \t]*:{3,})[ \t]*([A-Za-z][\w-]*)(?:[ \t]+([^\s[{].*?))?[ \t]*(\{[#.\w][^{}]*\})?[ \t]*$/
const FOLDS: Readonly<Record<string, string>> = { '!!!': '', '???': '{fold}', '???+': '{fold=open}' }

function hasWholePairs(words: string): boolean {
  let depth = 0
  for (const [bracket] of words.matchAll(/\\.|[[\]]/g)) {
    if (bracket === '[') depth++
    else if (bracket === ']' && --depth < 0) return false
  }
  return depth === 0
}

/** A title that may stand in brackets. Whole pairs, such as those of a link, are left. */
function bracketed(title = ''): string {
  const words = title.replace(/^"(.*)"$/, '$1').trim()
  if (words === '') return ''
  return `[${hasWholePairs(words) ? words : words.replace(/(?<!\\)[[\]]/g, '\\$&')}]`
}

interface AdmonitionBody {
  readonly lines: readonly string[]
  /** The first line behind it. */
  readonly end: number
}

/** The indented lines from the given one on, without their indent. Blank lines belong to it while another such line comes. */
function bodyFrom(lines: readonly string[], start: number): AdmonitionBody {
  const indent = BODY_INDENT.exec(lines.slice(start).find((line) => line.trim() !== '') ?? '')?.[0]
  const body: string[] = []
  let blanks = 0
  let end = start
  for (let index = start; indent !== undefined && index < lines.length; index++) {
    const line = lines[index] ?? ''
    if (line.trim() === '') {
      blanks++
      continue
    }
    if (!line.startsWith(indent)) break
    body.push(...Array<string>(blanks).fill(''), line.slice(indent.length))
    blanks = 0
    end = index + 1
  }
  return { lines: body, end }
}

const longestFence = (lines: readonly string[]) =>
  Math.max(2, ...lines.map((line) => /^[ \t]*(:{3,})/.exec(line)?.[1]?.length ?? 0))

/** Writes `!!! note` and `??? tip "Title"` with their indented lines as directives, and puts titles into brackets. */
export function admonitionsToDirectives(text: string): string {
  if (!/!!!|\?\?\?|:::/.test(text)) return text
  const lines = text.split('\n')
  const roles = fenceLineRoles(text)
  const written: string[] = []
  let hasChanged = false
  for (let index = 0; index < lines.length; index++) {
    const line = lines[index] ?? ''
    const isProse = roles[index] === 'prose'
    const [, sign = '', name = '', title] = (isProse && HEADER.exec(line)) || []
    if (calloutTypeOf(name)) {
      const body = bodyFrom(lines, index + 1)
      // One may hold others.
      const inside = admonitionsToDirectives(body.lines.join('\n')).split('\n')
      const fence = ':'.repeat(longestFence(inside) + 1)
      written.push(`${fence}${name.toLowerCase()}${bracketed(title)}${FOLDS[sign]}`, ...inside, fence)
      index = body.end - 1
      hasChanged = true
      continue
    }
    const [, fence = '', directive = '', words, attributes = ''] = (isProse && DIRECTIVE_WITH_TITLE.exec(line)) || []
    const isKnown = directive !== '' && (isLayoutName(directive) || calloutTypeOf(directive) !== undefined)
    const rewritten = isKnown ? `${fence}${directive}${bracketed(words)}${attributes}` : line
    hasChanged ||= rewritten !== line
    written.push(rewritten)
  }
  return hasChanged ? written.join('\n') : text
}
