// What the renderer takes, but draws as something else than whoever wrote it means.
import { withBarsFromZero } from './bars-from-zero'
import { detectDiagramType } from './detect-type'
import { mapBodyLines } from './front-matter'
import { withReadableTasks } from './gantt-tasks'
import { withoutBranchIcons, withoutIconNames } from './icon-names'

/** These name colours, such as `#ff8800`. */
const COLOURED = /^\s*(?:rect|box)\b/
/** In a sequence diagram all that follows a number sign is a comment, unless it is a sign's own number, such as `#35;`. */
const LOST_NUMBER = /#(?=\w)(?!\w{1,8};)/g

const withNumberSigns = (line: string): string =>
  !line.includes('#') || /^\s*#/.test(line) || COLOURED.test(line) ? line : line.replace(LOST_NUMBER, '#35;')

/** A line of a sequence diagram that begins with one of these is no message. */
export const SEQUENCE_KEYWORD =
  /(?:participant|actor|create|destroy|activate|deactivate|autonumber|box|rect|loop|alt|else|opt|par|par_over|and|critical|option|break|end|note|over|title|links?|properties|details|accTitle|accDescr|sequenceDiagram)\b/
/** Quotes aren't needed around names, and would be drawn. "Box office" needs them, or it would begin a box. */
const QUOTED_NAME = new RegExp(`"(?!${SEQUENCE_KEYWORD.source})([\\p{L}\\p{N}][\\p{L}\\p{N} _-]*)"`, 'giu')
/** Who takes part, with the short name behind the long one, as other languages have it. */
const SHORT_NAME_LAST = /^(\s*(?:create\s+)?(?:participant|actor)\s+)"([^"]+)"\s+as\s+([\w-]+)\s*$/

function withPlainNames(line: string): string {
  const [, start, words = '', name = ''] = SHORT_NAME_LAST.exec(line) ?? []
  if (start) return `${start}${name} as ${words}`
  if (!line.includes('"')) return line
  const end = line.includes(':') ? line.indexOf(':') : line.length
  return line.slice(0, end).replace(QUOTED_NAME, '$1') + line.slice(end)
}

/** A semicolon ends a statement. These have more of the message behind them, and end no sign's number, such as `#35;`. */
const INNER_SEMICOLON = /(?<!#\w{1,8});(?=[^;\n]*\S)(?!\s*[\w[][\w*\] ]{0,60}--?[>x)])/g

/** Keeps the words behind a colon together. */
export function withInnerSemicolons(line: string): string {
  const text = line.indexOf(':') + 1
  return text === 0 ? line : line.slice(0, text) + line.slice(text).replace(INNER_SEMICOLON, '#59;')
}

/** Behind the words of a transition the renderer finds no further one. */
const NEXT_TRANSITION = /;[ \t]*(?=[\w*[\]" ]+-->)/

const TRANSITION = /^(\s*)(?=\S)([^:]*?[^:\s])(\s*-->\s*)([^:]*[^:\s])(\s*:.*)?$/
const NOTE = /^(\s*note\s+(?:left|right)\s+of\s+)([^:]*[^:\s])(\s*:.*)?$/
const QUOTED = /^"([^"]+)"$/

/**
 * States whose names have several words get one word for a name, and keep what they are called. Words side by side would
 * be drawn as states of their own.
 */
function withWholeStates(source: string): string {
  const named = new Set<string>()
  const meant = (line: string): string => {
    const [, indent = '', from = '', arrow = '', to = '', label = ''] =
      TRANSITION.exec(line.replace(/[\s;]+$/, '')) ?? []
    const [, note = '', about = '', text = ''] = NOTE.exec(line.trimEnd()) ?? []
    const declared: string[] = []
    const nameOf = (state: string): string => {
      const words = QUOTED.exec(state)?.[1]?.trim() ?? state
      if (words === state && !/^[^"]*\s[^"]*$/.test(state)) return state
      const name = words.replace(/[^\p{L}\p{N}]+/gu, '_')
      if (name === words || named.has(name)) return name
      named.add(name)
      declared.push(`${indent}state "${words}" as ${name}\n`)
      return name
    }
    if (from && to) {
      const transition = `${indent}${nameOf(from)}${arrow}${nameOf(to)}${withInnerSemicolons(label)}`
      return declared.join('') + transition
    }
    return about ? `${note}${nameOf(about)}${withInnerSemicolons(text)}` : line
  }
  let isInNote = false
  return mapBodyLines(source, (line) => {
    const isWords = isInNote
    isInNote = isInNote ? !/^\s*end note\b/.test(line) : /^\s*note\b[^:]*$/.test(line)
    return isWords ? line : line.split(NEXT_TRANSITION).map(meant).join('\n')
  })
}

/** Behind a blank, a bracket belongs to the words: "Beta (closed)". A shape's bracket touches its name: `b(Beta)`. */
const WORDED_BRACKET = /^(\s*(?!root\s|::)[^\s()[\]{}"][^()[\]{}"]*\s)([([](?![([]).*)$/
const BRACKETS = /[()[\]]/g

const withWordedBrackets = (line: string): string =>
  line.replace(WORDED_BRACKET, (_, start: string, rest: string) => {
    return start + rest.replace(BRACKETS, (bracket) => `#${bracket.charCodeAt(0)};`)
  })

/** Labels in quotes can have several lines, of which the last ends with the bracket of the shape. */
function withWordedBranches(source: string): string {
  let isInLabel = false
  return mapBodyLines(source, (line) => {
    const wasInLabel = isInLabel
    isInLabel = wasInLabel ? !line.includes('"') : /[([{]"[^"]*$/.test(line)
    return wasInLabel ? line : withWordedBrackets(line)
  })
}

/** What a method answers stands behind a blank. With a colon it would be drawn with two. */
const ANSWER_COLON = /^(?!.*(?:--|\.\.))(\s*(?:\w+\s*:\s*)?[-+#~]?\w[^()"]*\([^()]*\)[*$]?)\s*:\s*(?=\S)/

/** The text so that the renderer draws what it says. Most texts come back as they are. */
export function asMeant(source: string): string {
  switch (detectDiagramType(source)) {
    case 'sequence':
      return mapBodyLines(source, (line) => withPlainNames(withNumberSigns(line)))
    case 'state':
      return withWholeStates(source)
    case 'class':
      return mapBodyLines(source, (line) => line.replace(ANSWER_COLON, '$1 '))
    case 'gantt':
      return withReadableTasks(source)
    case 'kanban':
    case 'mindmap':
      return withWordedBranches(withoutBranchIcons(source))
    case 'flowchart':
      return withoutIconNames(source)
    case 'xychart':
      return withBarsFromZero(source)
    default:
      return source
  }
}
