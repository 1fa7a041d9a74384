import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { parseFencedJson } from '../guide/fenced-json'
import { shownText } from '../shown-text'

export type Choice = 'yes' | 'no'

const PRIORITIES = ['low', 'medium', 'high'] as const

export type Priority = (typeof PRIORITIES)[number]

export interface DecisionNode {
  /** The answers that lead to it, such as "root-yes-no". */
  readonly id: string
  readonly type: 'question' | 'action' | 'info'
  readonly question?: string
  readonly action?: string
  readonly description?: string
  readonly yes?: DecisionNode
  readonly no?: DecisionNode
  readonly priority?: Priority
  readonly category?: string
  readonly estimatedTime?: string
}

export interface DecisionTree {
  readonly title: string
  readonly description?: string
  readonly root: DecisionNode
}

const ROOT_ID = 'root'

const filled = <Name extends string>(name: Name, value: unknown) => {
  const text = shownText(value)
  return (text === '' ? {} : { [name]: text }) as { readonly [Key in Name]?: string }
}

/** An answer may lead to a text alone, which then says what to do. */
const nodeOf = (source: unknown) => (typeof source === 'string' && source.trim() !== '' ? { action: source } : source)

function normalizeDecisionNode(source: unknown, id: string): DecisionNode {
  const node = isRecord(source) ? source : {}
  const [yes, no] = [nodeOf(node.yes), nodeOf(node.no)]
  const priority = PRIORITIES.find((word) => word === node.priority)
  const texts = { ...filled('question', node.question), ...filled('action', node.action) }
  return {
    id,
    type: texts.question ? 'question' : texts.action ? 'action' : 'info',
    ...texts,
    ...filled('description', node.description),
    ...filled('category', node.category),
    ...filled('estimatedTime', node.estimatedTime),
    ...(priority && { priority }),
    ...(isRecord(yes) && { yes: normalizeDecisionNode(yes, `${id}-yes`) }),
    ...(isRecord(no) && { no: normalizeDecisionNode(no, `${id}-no`) }),
  }
}

/** Reads a tree from its text or its value; nothing without a title and a root. */
export function parseDecisionTree(source: unknown): DecisionTree | undefined {
  try {
    const value = typeof source === 'string' ? parseFencedJson(source) : source
    if (!isRecord(value) || !isRecord(value.root) || !stringOrEmpty(value.title))
      throw new Error('It has no title or root.')
    return {
      title: stringOrEmpty(value.title),
      ...filled('description', value.description),
      root: normalizeDecisionNode(value.root, ROOT_ID),
    }
  } catch (error) {
    console.error('Error parsing decision tree JSON:', error)
    return undefined
  }
}

const childrenOf = ({ yes, no }: DecisionNode): DecisionNode[] => [yes, no].flatMap((child) => child ?? [])

export function findDecisionNode(node: DecisionNode, id: string): DecisionNode | undefined {
  if (node.id === id) return node
  for (const child of childrenOf(node)) {
    const found = findDecisionNode(child, id)
    if (found) return found
  }
  return undefined
}

export interface DecisionTreeStats {
  readonly totalNodes: number
  readonly questionNodes: number
  readonly actionNodes: number
  readonly completedPaths: number
}

export function decisionTreeStats(node: DecisionNode, completed: ReadonlySet<string>): DecisionTreeStats {
  const own = {
    totalNodes: 1,
    questionNodes: node.question ? 1 : 0,
    actionNodes: node.action ? 1 : 0,
    // Only nodes that are in the tree count: it may have been written anew since.
    completedPaths: completed.has(node.id) ? 1 : 0,
  }
  return childrenOf(node).reduce<DecisionTreeStats>((sum, child) => {
    const more = decisionTreeStats(child, completed)
    return {
      totalNodes: sum.totalNodes + more.totalNodes,
      questionNodes: sum.questionNodes + more.questionNodes,
      actionNodes: sum.actionNodes + more.actionNodes,
      completedPaths: sum.completedPaths + more.completedPaths,
    }
  }, own)
}
