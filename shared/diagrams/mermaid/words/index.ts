// What a diagram says, for those who get no drawing. The renderer reads its texts better, but takes megabytes to load,
// while a browser only lets a fresh press copy.
import { boxesInWords, type WordedFigure } from '../../boxes-in-words'
import { asMeant } from '../source/as-meant'
import { detectDiagramType } from '../source/detect-type'
import type { DiagramType } from '../source/diagram-types'
import { extractDiagramTitle, readFrontMatter } from '../source/front-matter'
import { flowchartBoxes } from './flowchart'
import { labelWords } from './label-words'
import { entriesInWords, outlineInWords, tasksInWords } from './lists'
import { messagesInWords } from './messages'
import { barsInWords, curvesInWords, flowsInWords, slicesInWords } from './numbers'
import { structureBoxes } from './structures'
import { contextBoxes, requirementBoxes, serviceBoxes } from './systems'

type Write = (lines: readonly string[], title: string) => string

const inBoxes =
  (read: (lines: readonly string[]) => WordedFigure): Write =>
  (lines, title) =>
    boxesInWords({ title, ...read(lines) })

/** Other types stay as they are written. */
const WRITERS: Readonly<Partial<Record<DiagramType, Write>>> = {
  flowchart: inBoxes(flowchartBoxes),
  state: inBoxes((lines) => structureBoxes(lines, { areBlocksGroups: true })),
  class: inBoxes(structureBoxes),
  er: inBoxes(structureBoxes),
  c4: inBoxes(contextBoxes),
  architecture: inBoxes(serviceBoxes),
  requirement: inBoxes(requirementBoxes),
  sequence: messagesInWords,
  mindmap: outlineInWords,
  kanban: outlineInWords,
  timeline: entriesInWords,
  journey: entriesInWords,
  quadrant: entriesInWords,
  gantt: tasksInWords,
  pie: slicesInWords,
  xychart: barsInWords,
  sankey: flowsInWords,
  radar: curvesInWords,
}

const TITLE = /^\s*(?:pie\b.*\s)?title\b:?\s+(.+)$/
const UNSEEN = /^\s*(?:%%|(?:title|accTitle|accDescr|autonumber)\b|$)/
/** A flowchart may begin in the line that names it. */
const FIRST_WORDS = /^\s*(?:flowchart|graph)\b\s*(?:TB|TD|BT|LR|RL)?\s*;?/

export function mermaidInWords(source: string): string | undefined {
  const write = WRITERS[detectDiagramType(source)]
  if (!write) return undefined
  const { lines, bodyStartIndex } = readFrontMatter(asMeant(source.replaceAll(/%%\{(?:(?!%%\{).)*?\}%%/gs, '')))
  const [first = '', ...others] = lines.slice(bodyStartIndex).filter((line) => !/^\s*(?:%%|$)/.test(line))
  const titled = [first, ...others].map((line) => TITLE.exec(line)?.[1]).find(Boolean)
  const opener = FIRST_WORDS.test(first) ? [first.replace(FIRST_WORDS, '')] : []
  const body = [...opener, ...others].filter((line) => !UNSEEN.test(line))
  return write(body, labelWords(extractDiagramTitle(source) ?? titled ?? '')) || undefined
}
