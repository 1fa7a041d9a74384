import type { WordedBox, WordedFigure, WordedLink } from '../../boxes-in-words'
import { labelWords } from './label-words'
import { structureBoxes } from './structures'

/** `Person(ann, "Ann", "Buys")`, which may have others inside. */
const CALL = /^(\w+)\s*\((.*)\)\s*(\{?)$/
const ARGUMENT = /"[^"]*"|[^\s,"][^,"]*/g
/** They place and colour what is named elsewhere. */
const IS_LOOK = /^Update|^Lay_/

const argumentsOf = (written: string): readonly string[] =>
  (written.match(ARGUMENT) ?? []).filter((one) => !one.startsWith('$')).map(labelWords)

/** People and systems, and who uses what. */
export function contextBoxes(lines: readonly string[]): WordedFigure {
  const boxes: WordedBox[] = []
  const links: WordedLink[] = []
  const open: string[] = []
  for (const line of lines.map((one) => one.trim())) {
    if (line.startsWith('}')) open.pop()
    const [, call = '', written = '', brace] = CALL.exec(line) ?? []
    if (!call || IS_LOOK.test(call)) continue
    const [id = '', label = id, ...notes] = argumentsOf(written).slice(call === 'RelIndex' ? 1 : 0)
    if (/^(?:Bi)?Rel/.test(call)) {
      const [words = '', means] = notes
      const marker = call.startsWith('Bi') ? 'both' : call === 'Rel_Back' ? 'start' : 'end'
      links.push({ from: id, to: label, label: means ? `${words} (${means})` : words, marker })
    } else boxes.push({ id, label, notes: notes.filter(Boolean), parentId: open.at(-1) })
    if (brace) open.push(id)
  }
  return { boxes, links }
}

const SERVICE = /^\s*(?:group|service|junction)\s+([\w-]+)(?:\([^)]*\))?(?:\[(.*?)\])?(?:\s+in\s+([\w-]+))?/
const WIRE = /^\s*([\w-]+)(?:\{group\})?:[LRTB]\s*(<?)--?(>?)\s*[LRTB]:([\w-]+)/

/** Services in their groups, and what connects them. */
export function serviceBoxes(lines: readonly string[]): WordedFigure {
  const boxes = lines.flatMap((line) => {
    const [, id, label = '', parentId] = SERVICE.exec(line) ?? []
    return id ? [{ id, label: labelWords(label) || id, parentId }] : []
  })
  const links = lines.flatMap((line) => {
    const [, from, start, end, to] = WIRE.exec(line) ?? []
    const marker = start && end ? 'both' : start ? 'start' : end ? 'end' : 'none'
    return from && to ? [{ from, to, marker } as const] : []
  })
  return { boxes, links }
}

/** Requirements and what meets them are written as classes are, but for the first words and the arrows. */
export const requirementBoxes = (lines: readonly string[]): WordedFigure =>
  structureBoxes(
    lines.map((line) =>
      line
        .replace(/^\s*\w+\s+(?=\S.*\{\s*$)/, 'class ')
        .replace(/^\s*(\S+)\s+-\s+(\w+)\s+->\s+(\S+)/, '$1 --> $3 : $2')
        .replace(/^\s*(\S+)\s+<-\s+(\w+)\s+-\s+(\S+)/, '$3 --> $1 : $2'),
    ),
  )
