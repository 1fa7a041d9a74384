// What the table of an answer shows: which groups, in which columns, under which names.
import { foldAccents } from '@quendal/kit/fold-accents'
import { answerTree, type DrillNode, type DrillTree } from './answer-tree'
import { nextDimension } from './change-question'
import { isSameDimension, isTimeRef } from './dimensions'
import type { DrillAnswers, DrillAttribute } from './drill-state'
import { disambiguateLabels } from './group-labels'
import { levelsOf } from './groups'
import { MOST_OF_IT, type ParetoCut, paretoCut } from './pareto'
import { type PivotColumn, pivotColumns } from './pivot'
import type { DimensionRef, DrillDimension, DrillMeasure, DrillQuestion } from './question'

export interface AnswerInput {
  readonly dimensions: readonly DrillDimension[]
  readonly measures: readonly DrillMeasure[]
  readonly question: DrillQuestion
  readonly answers: DrillAnswers
  readonly emptyLabel?: string
  readonly attributes?: readonly DrillAttribute[]
  readonly paths?: readonly (readonly DimensionRef[])[]
  readonly pivotColumnCap?: number
  readonly pareto?: { readonly measure: string; readonly sharePct?: number }
  readonly search?: string
}

export interface AnswerView {
  readonly refs: readonly DimensionRef[]
  readonly measures: readonly DrillMeasure[]
  /** Null while a part of the answer is missing. */
  readonly tree: DrillTree | null
  /** None without a dimension across. */
  readonly columns: readonly PivotColumn[]
  readonly attributes: readonly DrillAttribute[]
  /** By the keys of the groups. */
  readonly labels: ReadonlyMap<string, string>
  /** Into what the groups of the last level open; null shows their records. */
  readonly next: DimensionRef | null
  readonly usesTime: boolean
  readonly isSearching: boolean
  /** The outermost groups that are shown. */
  readonly nodes: readonly DrillNode[]
  readonly pareto: ParetoCut | null
  /** The last of the few groups that make most of the measure. A line is drawn below it. */
  readonly paretoLineBelow: string | undefined
}

function shownAttributes({ attributes = [], question }: AnswerInput, { nodes }: DrillTree): readonly DrillAttribute[] {
  const { where } = question
  if (where.length === 0 || nodes.length < 2) return attributes
  return attributes.filter((attribute) => {
    if (where.some(({ dim }) => isSameDimension(dim, attribute.key))) return false
    if (attribute.error) return true
    const texts = nodes.map(({ groups }) => attribute.read(groups))
    return texts.includes(undefined) || new Set(texts).size > 1
  })
}

function labelGroups(input: AnswerInput, refs: readonly DimensionRef[], nodes: readonly DrillNode[]) {
  const labels = new Map<string, string>()
  const labelLevel = (siblings: readonly DrillNode[], level: number) => {
    const ref = refs[level]
    if (ref === undefined) return
    const { dimensions, emptyLabel, attributes } = input
    const named = disambiguateLabels(siblings, ref, dimensions, {
      emptyLabel,
      attributes: level === 0 ? attributes : [],
    })
    for (const [key, label] of named) labels.set(key, label)
    for (const { children } of siblings) labelLevel(children, level + 1)
  }
  labelLevel(nodes, 0)
  return labels
}

/** Groups that match, with all that is in them, and those in which some do. */
function matchingNodes(nodes: readonly DrillNode[], matches: (node: DrillNode) => boolean): readonly DrillNode[] {
  return nodes.flatMap((node) => {
    if (matches(node)) return [node]
    const children = matchingNodes(node.children, matches)
    return children.length > 0 ? [{ ...node, children }] : []
  })
}

export function answerView(input: AnswerInput): AnswerView {
  const { dimensions, measures: known, question, answers, paths, pivotColumnCap, pareto: wanted } = input
  const refs = levelsOf(question)
  const measures = question.show.flatMap((key) => known.find((measure) => measure.key === key) ?? [])
  const found = answerTree(question, answers, measures)
  const columns = pivotColumns(question, answers, dimensions, measures, pivotColumnCap)
  const tree = columns ? found : null
  const labels = labelGroups(input, refs, tree?.nodes ?? [])

  const search = foldAccents(input.search ?? '').trim()
  const isSearching = search !== '' && tree !== null
  const all = tree?.nodes ?? []
  const nodes = isSearching ? matchingNodes(all, ({ key }) => foldAccents(labels.get(key) ?? '').includes(search)) : all

  const { measure, sharePct = MOST_OF_IT * 100 } = wanted ?? {}
  const pareto =
    tree && refs.length > 0 && measure !== undefined
      ? paretoCut(
          all,
          tree.total,
          known.find(({ key }) => key === measure),
          sharePct / 100,
        )
      : null
  const largest = all.slice(0, pareto?.count ?? 0)
  const isInOrder = pareto?.reached && !isSearching && largest.every(({ key }) => pareto.keys.has(key))
  return {
    refs,
    measures,
    tree,
    columns: columns ?? [],
    attributes: tree && !question.across ? shownAttributes(input, tree) : [],
    labels,
    next: nextDimension(question, dimensions, paths),
    usesTime: [...question.by, question.across].some((ref) => ref != null && isTimeRef(dimensions, ref)),
    isSearching,
    nodes,
    pareto,
    paretoLineBelow: isInOrder ? largest.at(-1)?.key : undefined,
  }
}

/** The question as it stands at the group's level, from which one goes into it. */
export const questionAt = (question: DrillQuestion, { level }: Pick<DrillNode, 'level'>): DrillQuestion => ({
  ...question,
  by: question.by.slice(0, level + 1),
})
