/*
 * Turns a drill answer into a CSV file or into tab-separated text for people. Both go through
 * exportLines, which walks the tree of groups depth first, and both put the same header above its
 * lines. They part only in how cells are written: the CSV keeps numbers as numbers and leaves
 * unmeasured cells empty, while the text uses formatted measures, says "not measured" and begins
 * with the title, window and filters.
 */
import { numberInFile } from '@quendal/kit/decimal-sign'
import { delimitedText } from '@quendal/kit/delimited-text'
import { displayLocale } from '@quendal/kit/format-time'
import { formatNumber } from '@quendal/kit/format-time/formatters'
import { titleInFileName } from '@quendal/kit/title-in-file-name'
import { type DrillNode, measureValue } from './answer-tree'
import type { AnswerView } from './answer-view'
import { filtersText, fullMeasureText } from './answer-words'
import { dimensionLabel, valueLabel } from './dimensions'
import { groupValue } from './groups'
import type { DrillDimension, DrillQuestion } from './question'
import { windowLabel } from './windows'

interface ExportLine {
  /** One for each level. */
  readonly labels: readonly string[]
  /**
   * In the order of the view's measures, which the header follows too. Null where a measure has no
   * value.
   */
  readonly values: readonly (number | null)[]
  readonly rows: number
  /** How deep a group lies; 0 for the outermost, and for the total. */
  readonly level: number
}

export interface ExportedAnswer {
  readonly view: AnswerView
  readonly dimensions: readonly DrillDimension[]
  readonly question: DrillQuestion
  readonly emptyLabel?: string
}

const REST = 'Everything else'

/** The answer as lines: each group before those in it, and after each level what that leaves. */
function exportLines({ view, dimensions, emptyLabel }: ExportedAnswer): readonly ExportLine[] {
  // Without a tree there are no lines, not even a total, so an export then holds just its header.
  const { refs, measures, tree, isSearching, nodes: shown } = view
  if (!tree) return []
  // Pads the labels to one for each level, so that the measures start in the same column on each
  // line. With three levels, a group of the outermost gets its own label and two blanks.
  const lineOf = (
    labels: readonly string[],
    { measures: values, row_count: rows }: Pick<DrillNode['row'], 'measures' | 'row_count'>,
    level: number,
  ): ExportLine => ({
    labels: [...labels, ...refs.slice(labels.length).map(() => '')],
    values: measures.map(({ key }) => measureValue({ measures: values }, key)),
    rows,
    level,
  })
  // Each group hands its path of labels down, so a line repeats the labels of the groups around
  // it. The line for the rest comes after its siblings and lies at their level, because its path
  // has as many labels as there are levels above it.
  const linesBelow = (
    nodes: readonly DrillNode[],
    other: DrillNode['other'],
    path: readonly string[],
  ): ExportLine[] => [
    ...nodes.flatMap((node) => {
      const ref = refs[node.level] ?? ''
      const own = [...path, valueLabel(dimensions, ref, groupValue(node.groups, ref), emptyLabel)]
      return [lineOf(own, node.row, node.level), ...linesBelow(node.children, node.other, own)]
    }),
    ...(other ? [lineOf([...path, REST], other, path.length)] : []),
  ]
  // What a search leaves out isn't there to be sent on, and the total would tell of it.
  if (isSearching) return linesBelow(shown, null, [])
  return [...linesBelow(tree.nodes, tree.other, []), lineOf(['Total'], tree.total, 0)]
}

const headerOf = ({ view, dimensions }: ExportedAnswer): readonly string[] => [
  ...view.refs.map((ref) => dimensionLabel(dimensions, ref)),
  ...view.measures.map(({ label }) => label),
  'Rows',
]

/**
 * A null or a zero passes through as it is; other numbers go through numberInFile. Zero thus stays
 * a 0 in the file and isn't mistaken for a missing value.
 */
export const answerAsCsv = (answer: ExportedAnswer): string =>
  delimitedText([
    headerOf(answer),
    ...exportLines(answer).map(({ labels, values, rows }) => [
      ...labels,
      ...values.map((value) => value && numberInFile(value)),
      rows,
    ]),
  ])

/** For people, who paste it into a message or a sheet. */
export function answerAsText(title: string, answer: ExportedAnswer): string {
  const { view, dimensions, question, emptyLabel } = answer
  const filters = filtersText(dimensions, question, emptyLabel)
  // Just the group's own label is indented, by two spaces for each level: at level 2 the third
  // label gets four spaces, and the two before it get none.
  const lines = exportLines(answer).map(({ labels, values, rows, level }) => [
    ...labels.map((label, at) => (at === level ? '  '.repeat(level) + label : label)),
    ...values.map((value, at) => {
      const measure = view.measures[at]
      return value === null || !measure ? 'not measured' : fullMeasureText(measure, value)
    }),
    formatNumber(rows, displayLocale()),
  ])
  const head = [title, `Window: ${windowLabel(question.window)}`, ...(filters ? [`Narrowed to: ${filters}`] : []), '']
  return [...head, delimitedText([headerOf(answer), ...lines], { format: 'tsv', spreadsheetSafe: false })].join('\n')
}

/** "sales-q3-eu.csv". */
export const csvFileName = (title: string): string =>
  `${(titleInFileName(title).match(/[\p{L}\p{M}\p{N}]+/gu) ?? ['answer']).join('-')}.csv`
