// Structured blocks as markdown, for notes.

import { textOf } from '@quendal/kit/unknown-value'

interface Titled {
  readonly title?: string
  readonly description?: string
}

interface ComparisonNote extends Titled {
  readonly items?: readonly unknown[]
  /**
   * Values are matched to items by position, so values[1] belongs to items[1].
   */
  readonly criteria: readonly { readonly name: string; readonly values?: readonly unknown[] }[]
}

interface DecisionNode {
  readonly question?: string
  readonly action?: string
  readonly description?: string
  readonly yes?: DecisionNode
  readonly no?: DecisionNode
  readonly options?: readonly { readonly label?: string; readonly node?: DecisionNode }[]
}

interface DecisionTreeNote extends Titled {
  readonly root: DecisionNode
}

/**
 * The trim turns a missing title into a bare '#', with no space left behind it.
 */
const head = ({ title = '', description }: Titled) => `# ${title}`.trim() + (description ? `\n${description}` : '')

/**
 * Keeps a value inside one table cell. An unescaped pipe would begin a new cell, and a line end
 * would break off the row.
 */
const cell = (value: unknown) =>
  (value === null || value === undefined ? '' : textOf(value))
    .replaceAll('|', '\\|')
    .replace(/[\r\n]+/g, ' ')
    .trim()

const row = (first: string, cells: readonly string[]) => `| ${first} | ${cells.join(' | ')} |`

/**
 * Items become the rows and criteria the columns, so the row of item 1 takes values[1] from each
 * criterion. A criterion with too few values leaves blank cells.
 */
export function comparisonToMarkdown(comparison: ComparisonNote): string {
  const { items = [], criteria } = comparison
  const lines = [
    row(
      'Item',
      criteria.map(({ name }) => cell(name)),
    ),
    row(
      '---',
      criteria.map(() => '---'),
    ),
    ...items.map((item, index) =>
      row(
        cell(item),
        criteria.map(({ values }) => cell(values?.[index])),
      ),
    ),
  ]
  return `${head(comparison)}\n\n${lines.join('\n')}\n`
}

/**
 * Writes a node and then its children one step deeper: yes, no, then the options. A missing node
 * gives no lines, which ends the recursion.
 */
function treeLines(node: DecisionNode | undefined, depth: number, branch: string): string[] {
  if (!node) return []
  const { question, action, description } = node
  const indent = '  '.repeat(depth)
  // A question wins over an action, and an action over a description.
  const text = (question || (action ? `**Do:** ${action}` : description) || '').trim()
  // An option without a node still gets a line with its label, through an empty node, whereas a
  // missing yes or no gets none.
  return [
    `${indent}- ${branch && `**${branch}** → `}${text}`,
    ...(text && description && description !== text ? [`${indent}  _${description.trim()}_`] : []),
    ...treeLines(node.yes, depth + 1, 'Yes'),
    ...treeLines(node.no, depth + 1, 'No'),
    ...(node.options ?? []).flatMap(({ label = '', node: next }) => treeLines(next ?? {}, depth + 1, label)),
  ]
}

export const decisionTreeToMarkdown = (tree: DecisionTreeNote): string =>
  `${head(tree)}\n\n${treeLines(tree.root, 0, '').join('\n')}\n`
