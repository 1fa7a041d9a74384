/*
 * Prepares groups of a drill answer for copying, as text for people and as data for an agent.
 * groupCopyText writes three lines for one group: its path, its measures with the row count, and
 * the window with the filters. groupCopyPayload joins those texts into a summary and puts the
 * plain data of the same groups beside it, so both tell of the same nodes in the same order.
 */
import type { AgentCopyPayload } from '@quendal/design-system/copy-buttons'
import { countedNoun } from '@quendal/kit/format'
import { type DrillNode, measureValue } from './answer-tree'
import { filtersText, fullMeasureText, refsText } from './answer-words'
import type { ExportedAnswer } from './export-answer'
import { groupTitle } from './group-labels'
import { groupValue } from './groups'
import { windowLabel } from './windows'

export interface CopiedAnswer extends ExportedAnswer {
  readonly rowNoun: string
  /** What one group is. */
  readonly label: string
  /**
   * Falls back to 'drill-group'.
   */
  readonly kind?: string
  /**
   * Falls back to the label, which is why the label has to come first where groupCopyPayload takes
   * the answer apart.
   */
  readonly location?: string
}

/**
 * The level counts from 0, so a node at level 1 has two dimensions in its path.
 */
const levelsOfNode = ({ view }: CopiedAnswer, { level }: DrillNode) => view.refs.slice(0, level + 1)

export function groupCopyText(node: DrillNode, answer: CopiedAnswer): string {
  const { view, dimensions, question, emptyLabel, rowNoun } = answer
  const path = levelsOfNode(answer, node).map((dim) =>
    groupTitle(dimensions, { dim, value: groupValue(node.groups, dim) }, emptyLabel),
  )
  const values = view.measures.map((measure) => {
    const value = measureValue(node.row, measure.key)
    return `${measure.label}: ${value === null ? 'not measured' : fullMeasureText(measure, value)}`
  })
  const filters = filtersText(dimensions, question, emptyLabel)
  return [
    path.join(' › '),
    [...values, countedNoun(node.row.row_count, rowNoun)].join(' · '),
    `Window: ${windowLabel(question.window)}${filters ? ` · Narrowed to: ${filters}` : ''}`,
  ].join('\n')
}

/** The group as data, by the keys of its dimensions and measures. */
export const groupData = (node: DrillNode) => ({
  groups: node.groups,
  measures: node.row.measures,
  row_count: node.row.row_count,
})

/**
 * One group is given as an object and several as a list; no groups give an empty list.
 */
export const groupsData = (nodes: readonly DrillNode[]): unknown =>
  nodes.length === 1 && nodes[0] ? groupData(nodes[0]) : nodes.map(groupData)

export function groupCopyPayload(nodes: readonly DrillNode[], answer: CopiedAnswer): AgentCopyPayload {
  const { view, dimensions, question, emptyLabel, label, kind = 'drill-group', location = label } = answer
  const filters = filtersText(dimensions, question, emptyLabel)
  // The plural just adds an "s" to the label, so a label has to be a noun that allows it.
  const isOne = nodes.length === 1
  return {
    kind,
    location,
    description: isOne ? `One ${label}.` : `${nodes.length} selected ${label}s.`,
    data: groupsData(nodes),
    summary: nodes.map((node) => groupCopyText(node, answer)).join('\n---\n'),
    context: {
      window: windowLabel(question.window),
      grouped_by: refsText(dimensions, view.refs),
      ...(filters && { narrowed_to: filters }),
    },
    attributes: { groups: nodes.length, scope: isOne ? 'row' : 'selected' },
  }
}
