import { detectDiagramType } from '../../source/detect-type'
import { readFrontMatter } from '../../source/front-matter'

/** The first words of each type, however they are written, and what they are for the renderer. */
const HEADERS: readonly (readonly [RegExp, string?])[] = [
  [/^(?:flow ?chart|graph)(?=\s*;?$|\s+(?:TB|TD|LR|RL|BT)\b)/i, 'flowchart'],
  [/^sequence ?diagram(?=\s*:?$)/i, 'sequenceDiagram'],
  [/^class ?diagram(?:-v2)?(?=\s*:?$)/i, 'classDiagram'],
  [/^state ?diagram(?:-v2)?(?=\s*:?$)/i, 'stateDiagram-v2'],
  [/^(?:er|entity relationship) ?diagram(?=\s*:?$)/i, 'erDiagram'],
  [/^(?:user )?journey(?=\s*:?$)/i, 'journey'],
  [/^gantt(?: ?chart)?(?=\s*:?$)/i, 'gantt'],
  [/^pie(?: ?chart)?(?=\s*:?$|\s+(?:showData|title)\b)/i, 'pie'],
  [/^mind ?map(?=\s*:?$)/i, 'mindmap'],
  [/^time ?line(?=\s*:?$)/i, 'timeline'],
  [/^quadrant ?chart(?=\s*:?$)/i, 'quadrantChart'],
  [/^git ?graph(?=\s*:?$)/i, 'gitGraph'],
  [/^(?:(?:sankey|xychart|block|packet|architecture|radar)-beta|C4[A-Z]\w+|kanban|requirementDiagram)(?=\s*$)/],
]

/** What only one type has in its lines. The first that fits counts. */
const SIGNS: readonly (readonly [RegExp, string])[] = [
  [/^\s*\[\*\]\s*-->|-->\s*\[\*\]/m, 'stateDiagram-v2'],
  [/[|}][|o]--[|o][|{]/, 'erDiagram'],
  [/<\|--|--\|>|<\|\.\.|\.\.\|>/, 'classDiagram'],
  [/^[^[\](){}|]*?--?>>[^:\n]*:/m, 'sequenceDiagram'],
  [/-->|-\.->|==>|\w[\])}]*[ \t]*---[ \t]*\w/, 'flowchart TD'],
]

function headerIn(line: string): string | undefined {
  const text = line.trim()
  for (const [pattern, header] of HEADERS) {
    const found = pattern.exec(text)
    if (found) return (header ?? found[0]) + text.slice(found[0].length).replace(/^\s*:$/, '')
  }
  return undefined
}

/** A type that there isn't, such as "networkDiagram". It would become a box of its own. */
const OTHER_HEADER = /^\s*\w*(?:diagram|chart|graph)\s*:?\s*$/i

/** Without words above the diagram's first line; with such a line, if the others tell of which type it is. */
export function withHeader(source: string): string {
  if (detectDiagramType(source) !== 'unknown') return source
  const { lines, bodyStartIndex } = readFrontMatter(source)
  const front = lines.slice(0, bodyStartIndex)
  const body = lines.slice(bodyStartIndex)
  const at = body.findIndex((line) => headerIn(line) !== undefined)
  if (at !== -1) {
    const isFenced = /^\s*```/.test(body[at - 1] ?? '')
    const end = isFenced ? body.findIndex((line, index) => index > at && /^\s*```/.test(line)) : -1
    const rest = body.slice(at + 1, end === -1 ? undefined : end)
    // Errors name lines, which stay the same.
    const above = Array.from({ length: at }, () => '')
    return [...front, ...above, headerIn(body[at] ?? '') ?? '', ...rest].join('\n')
  }
  const text = body.join('\n')
  const header = SIGNS.find(([pattern]) => pattern.test(text))?.[1]
  if (!header) return source
  const first = body.findIndex((line) => line.trim() !== '')
  const rest = OTHER_HEADER.test(body[first] ?? '') ? body.slice(first + 1) : body
  return [...front, header, ...rest].join('\n')
}
