/*
 * Turns the written fields of a decision tree into Markdown, or gives undefined when no tree can
 * be read.
 */
import { decisionTreeToMarkdown } from '@quendal/rich-content/artifacts/block-notes'
import type { Fields } from '@quendal/rich-content/written-fields'
import { parseDecisionTree } from './decision-tree-data'

export function decisionTreeInWords(value: Fields): string | undefined {
  const tree = parseDecisionTree(value)
  return tree && decisionTreeToMarkdown(tree)
}
