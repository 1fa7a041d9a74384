import { fenceLineRoles, mapInlineCodeSpans } from './code-ranges'
import { linesOf } from './code-ranges/lines'
import { SetAside } from './set-aside'
import { isThematicBreak } from './thematic-break'

/** Whether the line only names a source, whose address stands in the next one. */
export const isDefinitionLabel = (line: string): boolean => /^ {0,3}\[[^\]]+\]:\s*$/.test(line)

/** Where the references go that name its label. */
interface LinkDefinition {
  readonly url: string
  readonly title: string | null
}

const LABEL = String.raw`\[((?:\\.|[^\]\\]){1,999})\]`
const DESTINATION = String.raw`(?:<([^<>]*)>|(\S+))`
const TITLE = String.raw`(?:"((?:\\.|[^"\\])*)"|'((?:\\.|[^'\\])*)'|\(((?:\\.|[^)\\])*)\))`
const DEFINITION = new RegExp(String.raw`^ {0,3}${LABEL}:[ \t]*${DESTINATION}(?:[ \t]+${TITLE})?[ \t]*$`, 's')
const HEADING = /^ {0,3}#{1,6}(?:\s|$)/
const MOST_INDENT = 3

const normalised = (label: string) => label.trim().replace(/\s+/g, ' ').toLowerCase()

interface FoundDefinition {
  readonly line: number
  readonly label: string
  readonly definition: LinkDefinition
}

function definitionsIn(text: string): FoundDefinition[] {
  if (!text.includes(']:')) return []
  const { starts, ends } = linesOf(text)
  const roles = fenceLineRoles(text)
  const found: FoundDefinition[] = []
  /** Only a new block can be a definition. One may follow another. */
  let mayBegin = true
  for (const [line, role] of roles.entries()) {
    const content = text.slice(starts[line], ends[line])
    const parts: readonly (string | undefined)[] = (role === 'prose' && mayBegin && DEFINITION.exec(content)) || []
    const [, label, bracketed, plain = '', ...titles] = parts
    const isDefinition = label !== undefined && !label.startsWith('^')
    if (isDefinition) {
      const title = titles.find((words) => words !== undefined) ?? null
      found.push({ line, label, definition: { url: bracketed ?? plain, title } })
    }
    const isRule = content.search(/\S/) <= MOST_INDENT && isThematicBreak(content)
    mayBegin = isDefinition || role === 'close' || !/\S/.test(content) || HEADING.test(content) || isRule
  }
  return found
}

/** The definitions of a text by their labels, in lower case and with single blanks. The first one of each counts. */
export function readLinkDefinitions(text: string): Map<string, LinkDefinition> {
  const definitions = new Map<string, LinkDefinition>()
  for (const { label, definition } of definitionsIn(text)) {
    const name = normalised(label)
    if (name !== '' && !definitions.has(name)) definitions.set(name, definition)
  }
  return definitions
}

export const linkDefinitionLines = (text: string): number[] => definitionsIn(text).map(({ line }) => line)

const BRACKETED = String.raw`\[([^[\]\\]*(?:\\.[^[\]\\]*)*)\]`
/** A reference, or an escaped character, which begins none. */
const REFERENCE = new RegExp(`\\\\.|(!?)${BRACKETED}(?:${BRACKETED})?(?![(:[])`, 'gs')

/** The text with its reference links written as inline ones, so that it can stand without the definitions. */
export function inlineReferenceLinks(text: string, definitions: ReadonlyMap<string, LinkDefinition>): string {
  if (definitions.size === 0 || !text.includes('[')) return text
  const code = new SetAside('\ue011')
  const prose = mapInlineCodeSpans(code.open(text), (_, raw) => code.take(raw))
  const inlined = prose.replace(REFERENCE, (reference, sign: string, words: string | undefined, label = '', at = 0) => {
    if (words === undefined) return reference
    const definition = definitions.get(normalised(code.putBack(label || words)))
    if (!definition || prose[at - 1] === '\\' || words.startsWith('^')) return reference
    const { url, title } = definition
    const address = /[\s()<>]/.test(url) ? `<${url}>` : url
    return `${sign}[${words}](${address}${title === null ? '' : ` "${title.replace(/["\\]/g, '\\$&')}"`})`
  })
  return code.putBack(inlined)
}
