import type { DiagramType } from './diagram-types'
import { readFrontMatter } from './front-matter'

/** Each begins the first statement of its type. The first that fits counts. */
const DIAGRAM_TYPE_RULES: readonly (readonly [RegExp, DiagramType])[] = [
  [/^(?:flowchart|graph)\b/, 'flowchart'],
  [/^sequenceDiagram\b/, 'sequence'],
  [/^classDiagram/, 'class'],
  [/^stateDiagram/, 'state'],
  [/^erDiagram/, 'er'],
  [/^journey\b/, 'journey'],
  [/^gantt\b/, 'gantt'],
  [/^pie\b/, 'pie'],
  [/^mindmap\b/, 'mindmap'],
  [/^timeline\b/, 'timeline'],
  [/^quadrantChart\b/, 'quadrant'],
  [/^gitGraph\b/, 'git'],
  [/^C4(?:Context|Container|Component|Dynamic|Deployment)\b/, 'c4'],
  [/^sankey\b/, 'sankey'],
  [/^xychart\b/, 'xychart'],
  [/^block\b/, 'block'],
  [/^packet\b/, 'packet'],
  [/^kanban\b/, 'kanban'],
  [/^architecture\b/, 'architecture'],
  [/^radar\b/, 'radar'],
  [/^requirementDiagram\b/, 'requirement'],
  [/^zenuml\b/, 'zenuml'],
]

/** The index of the first line that is neither blank nor a comment nor inside a `%%{…}%%`; -1 without one. */
function firstStatementIndex(lines: readonly string[], bodyStartIndex: number): number {
  let isInDirective = false
  for (let index = bodyStartIndex; index < lines.length; index++) {
    const line = lines[index]?.trim() ?? ''
    const begins = !isInDirective && line.startsWith('%%{')
    if (begins || isInDirective) {
      isInDirective = !line.includes('}%%')
      continue
    }
    if (line && !line.startsWith('%%')) return index
  }
  return -1
}

function firstStatement(source: string) {
  const { lines, bodyStartIndex } = readFrontMatter(source)
  const index = firstStatementIndex(lines, bodyStartIndex)
  return { lines, index, statement: lines[index] ?? '' }
}

export function detectDiagramType(source: string): DiagramType {
  const statement = firstStatement(source).statement.trim()
  return DIAGRAM_TYPE_RULES.find(([pattern]) => pattern.test(statement))?.[1] ?? 'unknown'
}

const SIDEWAYS = /^(\s*(?:flowchart|graph)\s+)(?:LR|RL)\b/

export const isHorizontalFlowchart = (source: string): boolean => SIDEWAYS.test(firstStatement(source).statement)

/** A flowchart that runs sideways, turned so that it runs down; any other source as it is. */
export function toVerticalFlowchart(source: string): string {
  const { lines, index, statement } = firstStatement(source)
  return SIDEWAYS.test(statement) ? lines.with(index, statement.replace(SIDEWAYS, '$1TB')).join('\n') : source
}

const DOWNWARDS = /^(\s*(?:flowchart|graph))(?:\s+(?:TB|TD))?(?=\s*(?:;|$))/

/**
 * A flowchart that runs down, turned so that it runs to the right. Nothing for any other source, nor for one that says more
 * of its directions than its first line does.
 */
export function toSidewaysFlowchart(source: string): string | undefined {
  const { lines, index, statement } = firstStatement(source)
  const saysMore = lines.some((line, place) => place !== index && /^\s*direction\s/.test(line))
  if (saysMore || !DOWNWARDS.test(statement)) return undefined
  return lines.with(index, statement.replace(DOWNWARDS, '$1 LR')).join('\n')
}

/** Whether the diagram is drawn another way where there is little room. */
export const needsNarrowStack = (source: string): boolean =>
  detectDiagramType(source) === 'pie' || isHorizontalFlowchart(source)
