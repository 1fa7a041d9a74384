// The way that a person takes through the questions of a tree.
import { isFiniteNumber, stringOrEmpty } from '@quendal/kit/unknown-value'
import { rowsOf, textsOf } from '../guide/values'
import { type Choice, type DecisionNode, findDecisionNode, nodeBehind } from './decision-tree-data'

/** A question that was answered. */
export interface DecisionStep {
  readonly nodeId: string
  readonly choice: Choice
  /** The words of an answer that is neither yes nor no. */
  readonly answer?: string
  readonly question?: string
  /** In milliseconds since 1970. */
  readonly timestamp: number
}

/** What is stored of a person's walk. */
export interface DecisionTreeViewState {
  readonly currentNodeId: string
  readonly history: readonly DecisionStep[]
  /** The ids of the actions that were done. */
  readonly completedPaths: readonly string[]
}

export interface DecisionWalk {
  readonly currentNode: DecisionNode
  /** The oldest first. */
  readonly walkHistory: readonly DecisionStep[]
}

export const readWalkState = (stored: Readonly<Record<string, unknown>>): DecisionTreeViewState => ({
  currentNodeId: stringOrEmpty(stored.currentNodeId),
  history: rowsOf(stored.history, 'nodeId').map(({ nodeId, choice, answer, question, timestamp }) => ({
    nodeId: stringOrEmpty(nodeId),
    choice: stringOrEmpty(choice) || 'no',
    ...(typeof answer === 'string' && { answer }),
    question: stringOrEmpty(question),
    timestamp: isFiniteNumber(timestamp) ? timestamp : 0,
  })),
  completedPaths: textsOf(stored.completedPaths),
})

export const walkOf = (root: DecisionNode, { currentNodeId, history }: DecisionTreeViewState): DecisionWalk => ({
  currentNode: findDecisionNode(root, currentNodeId) ?? root,
  walkHistory: history,
})

/** The walk under the names by which it is stored. */
export const walkEntries = ({ currentNode, walkHistory }: DecisionWalk) => ({
  currentNodeId: currentNode.id,
  history: walkHistory,
})

/** The walk with one more answer. Where the answer leads nowhere, the walk stays as it is. */
export function answerQuestion(walk: DecisionWalk, choice: Choice, timestamp = Date.now()): DecisionWalk {
  const { id: nodeId, question, options = [] } = walk.currentNode
  const next = nodeBehind(walk.currentNode, choice)
  if (!next) return walk
  const answer = options.find((option) => option.choice === choice)?.label
  const step = { nodeId, choice, ...(answer && { answer }), ...(question && { question }), timestamp }
  return { currentNode: next, walkHistory: [...walk.walkHistory, step] }
}

export function goBack(root: DecisionNode, { walkHistory }: DecisionWalk): DecisionWalk {
  const steps = walkHistory.slice(0, -1)
  return { currentNode: steps.reduce((node, { choice }) => nodeBehind(node, choice) ?? node, root), walkHistory: steps }
}

export const startOver = (root: DecisionNode): DecisionWalk => ({ currentNode: root, walkHistory: [] })
