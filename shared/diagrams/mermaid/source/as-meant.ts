// What the renderer takes, but draws as something else than whoever wrote it means.
import { detectDiagramType } from './detect-type'
import { mapBodyLines } from './front-matter'

/** These name colours, such as `#ff8800`. */
const COLOURED = /^\s*(?:rect|box)\b/
/** In a sequence diagram all that follows a number sign is a comment, unless it is a sign's own number, such as `#35;`. */
const LOST_NUMBER = /#(?=\w)(?!\w{1,8};)/g

const withNumberSigns = (line: string): string =>
  !line.includes('#') || /^\s*(?:#|%%)/.test(line) || COLOURED.test(line) ? line : line.replace(LOST_NUMBER, '#35;')

const TRANSITION = /^(\s*)(?=\S)([^:]*?[^:\s])(\s*-->\s*)([^:]*[^:\s])(\s*:.*)?$/
const NOTE = /^(\s*note\s+(?:left|right)\s+of\s+)([^:]*[^:\s])(\s*:.*)?$/
const QUOTED = /^"([^"]+)"$/

/**
 * States whose names have several words get one word for a name, and keep what they are called. Words side by side would
 * be drawn as states of their own.
 */
function withWholeStates(source: string): string {
  const named = new Set<string>()
  let isInNote = false
  return mapBodyLines(source, (line) => {
    const isWords = isInNote || /^\s*%%/.test(line)
    isInNote = isInNote ? !/^\s*end note\b/.test(line) : /^\s*note\b[^:]*$/.test(line)
    if (isWords) return line
    const [, indent = '', from = '', arrow = '', to = '', label = ''] = TRANSITION.exec(line.trimEnd()) ?? []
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
      const transition = `${indent}${nameOf(from)}${arrow}${nameOf(to)}${label}`
      return declared.join('') + transition
    }
    return about ? `${note}${nameOf(about)}${text}` : line
  })
}

/** The text so that the renderer draws what it says. Most texts come back as they are. */
export function asMeant(source: string): string {
  switch (detectDiagramType(source)) {
    case 'sequence':
      return mapBodyLines(source, withNumberSigns)
    case 'state':
      return withWholeStates(source)
    default:
      return source
  }
}
