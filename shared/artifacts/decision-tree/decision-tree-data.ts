/*
 * Turns a loosely written decision tree, as JSON text or as a value, into nodes of one fixed
 * shape, and answers questions about the result. The parser gathers the nodes that are listed by
 * id, finds the root and hands it to the normalizer, which calls itself along "yes", "no" and the
 * options. Each node gets its id from the answers that lead to it, whatever id was written.
 * Searching, counting and the marks for completed nodes rely on these ids, so a change in how they
 * are built would orphan stored ones.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import { type Fields, readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'
import { parseFencedJson } from '../guide/fenced-json'
import { shownText } from '../shown-text'

/** "yes", "no", or the name that an option has from its place. */
export type Choice = string

interface DecisionOption {
  readonly choice: Choice
  readonly label: string
  readonly node: DecisionNode
}

/**
 * Only an exact match with one of these words is kept; "urgent", for example, is dropped without
 * an error.
 */
const PRIORITIES = ['low', 'medium', 'high'] as const

export type Priority = (typeof PRIORITIES)[number]

/**
 * A node can hold a question and an action at once; its type is then "question".
 */
export interface DecisionNode {
  /** The answers that lead to it, such as "root-yes-no". */
  readonly id: string
  readonly type: 'question' | 'action' | 'info'
  readonly question?: string
  readonly action?: string
  readonly description?: string
  readonly yes?: DecisionNode
  readonly no?: DecisionNode
  /** Further ways out, for a question that isn't answered with yes or no. */
  readonly options?: readonly DecisionOption[]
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

/**
 * Gives an object with one field, or an empty one when there is no text, so that spreading it
 * leaves the key out altogether. It also takes the `false` that a condition such as `hasWays &&
 * said` may give.
 */
const filled = <Name extends string>(name: Name, value: unknown) => {
  const text = shownText(value)
  return (text === '' ? {} : { [name]: text }) as { readonly [Key in Name]?: string }
}

/**
 * The other names under which each field may be written. What matches none of them comes back as
 * the rest and becomes a way out or a part of the description.
 */
const NODE_NAMES = {
  yes: ['if yes', 'on yes', 'true'],
  no: ['if no', 'on no', 'false'],
  options: ['choices', 'branches', 'answers', 'children', 'paths'],
  question: ['decision', 'condition', 'ask'],
  action: ['recommendation', 'result', 'outcome', 'answer', 'solution', 'advice'],
  text: ['title', 'label', 'name', 'prompt'],
  description: ['details', 'explanation', 'reason', 'note'],
  category: [],
  estimatedTime: ['time', 'duration'],
  priority: [],
  type: [],
}
/**
 * "choice" is listed although it is never used: options that were normalized before carry it, and
 * as part of the rest it would be added to their label.
 */
const OPTION_NAMES = {
  label: ['option', 'text', 'choice', 'condition', 'if', 'value', 'title', 'name', 'answer', 'response'],
  node: ['next', 'then', 'child', 'goto', 'next node', 'leads to'],
  choice: [],
}

/** The nodes of a tree that is written as a list, by their ids. */
type Listed = ReadonlyMap<string, unknown>

interface Way {
  readonly label: string
  readonly node: unknown
}

/** What an option says besides its label may be the node itself. */
function wayOf(option: unknown): Way {
  // A bare value is a label with an empty node behind it, which ends up as an "info" node.
  if (!isRecord(option)) return { label: valueInWords(option), node: {} }
  const { fields, rest } = readFields(option, OPTION_NAMES)
  const label = valueInWords(fields.label)
  // `{ option: 'Never', why: 'Rain' }` has no node, so the rest becomes the node and "Why: Rain"
  // its description. With a node present, the rest joins the label instead, as in "At night ·
  // Note: After ten".
  return fields.node == null ? { label, node: rest } : { label: withRestInLine(label, rest), node: fields.node }
}

/** Answers in another language stand as fields of their own. */
const isWay = (value: unknown): boolean => isRecord(value) && Object.keys(value).length > 0

/**
 * The order of the result matters, since the place of a way becomes its choice and a part of its
 * node's id. Ways without a label are left out before the places are counted.
 */
function waysOf(options: unknown, rest: Fields): Way[] {
  const named = isRecord(options) ? Object.entries(options).map(([label, node]) => ({ label, node })) : []
  const listed = Array.isArray(options) ? options.map(wayOf) : []
  const others = Object.entries(rest).flatMap(([label, node]) => (isWay(node) ? [{ label, node }] : []))
  return [...named, ...listed, ...others].filter(({ label }) => label !== '')
}

/** An answer may lead to a text alone, which then says what to do, or to the id of another node. */
function nodeOf(source: unknown, listed: Listed): unknown {
  if (typeof source !== 'string' && typeof source !== 'number') return source
  const text = String(source).trim()
  // A known id wins over the reading as an action. Blank text that matches no id leads nowhere, so
  // that answer is left out.
  return listed.get(text) ?? (text === '' ? undefined : { action: String(source) })
}

/** The nodes above, so that a list that leads back into itself comes to an end. */
type Above = readonly unknown[]

function normalizeDecisionNode(source: unknown, id: string, listed: Listed, above: Above = []): DecisionNode {
  const { fields, rest } = readFields(isRecord(source) ? source : {}, NODE_NAMES)
  // Compared by identity, and only with the nodes on the way down to here. Two branches may
  // therefore share a listed node, each with its own copy and ids, while a node that comes up
  // again below itself is kept once more without any ways out.
  const isAgain = above.includes(source)
  const below = [...above, source]
  const next = (written: unknown, choice: Choice): DecisionNode | undefined => {
    const node = isAgain ? undefined : nodeOf(written, listed)
    return isRecord(node) ? normalizeDecisionNode(node, `${id}-${choice}`, listed, below) : undefined
  }
  const [yes, no] = [next(fields.yes, 'yes'), next(fields.no, 'no')]
  const options = (isAgain ? [] : waysOf(fields.options, rest)).flatMap(({ label, node }, place) => {
    const choice = `option-${place + 1}`
    // An option stays even if nothing can be read behind it; an "info" node with only an id stands
    // in.
    return { choice, label, node: next(node, choice) ?? { id: `${id}-${choice}`, type: 'info' as const } }
  })
  const hasWays = Boolean(yes || no || options.length > 0)
  const [question, action, text] = [fields.question, fields.action, fields.text].map(valueInWords)
  // Neutral text such as a title is the question if the node has ways out, and the action if it
  // has none. Beside a written question or action it goes to the front of the description instead.
  const said = question || action ? '' : text
  // Records in the rest were already taken as ways out, so only the other values go into the
  // description.
  const more = Object.fromEntries(Object.entries(rest).filter(([, value]) => !isWay(value)))
  const description = [question || action ? text : '', valueInWords(fields.description)].filter(Boolean).join(' · ')
  const priority = PRIORITIES.find((word) => word === fields.priority)
  const texts = {
    ...filled('question', question || (hasWays && said)),
    ...filled('action', action || (!hasWays && said)),
  }
  return {
    id,
    type: texts.question ? 'question' : texts.action ? 'action' : 'info',
    ...texts,
    ...filled('description', withRestInLine(description, more)),
    ...filled('category', fields.category),
    ...filled('estimatedTime', fields.estimatedTime),
    ...(priority && { priority }),
    ...(yes && { yes }),
    ...(no && { no }),
    ...(options.length > 0 && { options }),
  }
}

const TREE_NAMES = {
  title: ['name', 'topic'],
  description: ['summary'],
  root: ['tree', 'start', 'decision tree', 'root node'],
  nodes: ['steps'],
}

/** Reads a tree from its text or its value; nothing without a root. */
export function parseDecisionTree(source: unknown): DecisionTree | undefined {
  try {
    const value = typeof source === 'string' ? parseFencedJson(source) : source
    const { fields, rest } = readFields(isRecord(value) ? value : {}, TREE_NAMES)
    const nodes = Array.isArray(fields.nodes) ? fields.nodes.filter(isRecord) : []
    // If two nodes share an id, the later one is found.
    const listed = new Map(nodes.map((node) => [valueInWords(node.id), node]))
    // The root may be a node, the id of a listed one, or a text alone, which gives a tree of a
    // single action. Without any of these the first listed node is the root.
    const root = nodeOf(fields.root, listed) ?? nodes[0]
    // Thrown only to reach the catch below, so that a missing root and unreadable JSON end alike:
    // logged, with `undefined` as the answer.
    if (!isRecord(root)) throw new Error('It has no root.')
    return {
      title: valueInWords(fields.title) || 'Decision tree',
      ...filled('description', withRestInLine(valueInWords(fields.description), rest)),
      root: normalizeDecisionNode(root, ROOT_ID, listed),
    }
  } catch (error) {
    console.error('Error parsing decision tree JSON:', error)
    return undefined
  }
}

const childrenOf = ({ yes, no, options = [] }: DecisionNode): DecisionNode[] =>
  [yes, no, ...options.map(({ node }) => node)].flatMap((child) => child ?? [])

/** Where an answer leads; nothing when it leads nowhere. */
export const nodeBehind = ({ yes, no, options = [] }: DecisionNode, choice: Choice): DecisionNode | undefined =>
  choice === 'yes' ? yes : choice === 'no' ? no : options.find((option) => option.choice === choice)?.node

/**
 * Searches depth first, "yes" before "no" before the options. An id kept from an earlier wording
 * of the tree may find nothing.
 */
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

/**
 * Adds up the node and all below it. A node with both a question and an action counts in both
 * figures, so these need not add up to the total.
 */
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
