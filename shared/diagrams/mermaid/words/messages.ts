import { listOf, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import { arrowBetween } from '../../boxes-in-words'
import { SEQUENCE_KEYWORD } from '../source/as-meant'
import { labelWords } from './label-words'

const PERSON = /^\s*(?:create\s+)?(?:participant|actor)\s+(\S+)(?:\s+as\s+(.+))?$/
const ARROW = /(<<)?--?(?:>>?|[x)])[ \t]*[+-]?/
const NOTE = /^\s*note\s[^:]*:(.*)$/i
/** What happens only at times, or again and again. */
const FRAME = /^\s*(loop|alt|else|opt|par|and|critical|option|break)\b\s*(.*)$/
const KEYWORD = new RegExp(String.raw`^\s*${SEQUENCE_KEYWORD.source}`)

/** Who says what to whom, as lines such as "Shop → Store: Order 12". */
export function messagesInWords(lines: readonly string[], title: string): string {
  const names = new Map(
    lines.flatMap((line) => {
      const [, id, name] = PERSON.exec(line) ?? []
      return id && name ? [[id, labelWords(name)] as const] : []
    }),
  )
  const nameOf = (id: string) => names.get(id.trim()) ?? id.trim()
  const said = lines.flatMap((line) => {
    const note = NOTE.exec(line)?.[1]
    if (note !== undefined) return [labelWords(note)]
    const [, frame, when = ''] = FRAME.exec(line) ?? []
    if (frame) return when ? [`*${frame}: ${labelWords(when)}*`] : []
    const [people = '', ...words] = line.split(':')
    const arrow = KEYWORD.test(line) ? null : ARROW.exec(people)
    if (!arrow) return []
    const [from, to] = [people.slice(0, arrow.index), people.slice(arrow.index + arrow[0].length)]
    return [`${arrowBetween(nameOf(from), arrow[1] ? 'both' : 'end', nameOf(to))}: ${labelWords(words.join(':'))}`]
  })
  return paragraphs([title && `**${title}**`, listOf(said)])
}
