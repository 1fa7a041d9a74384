// What the writer has noted in its nodes about where they came to stand.
import type { PdfNode } from './pdf-node'

/** The writer turns runs into nodes of their own. */
type PlacedText = string | readonly { readonly text: PlacedText }[] | undefined

const wordsOf = (text: PlacedText): string =>
  typeof text === 'string' ? text : (text ?? []).map((run) => wordsOf(run.text)).join('')

const innerNodes = ({ stack, columns, ul, ol, table }: PdfNode): readonly PdfNode[] =>
  stack ?? columns ?? ul ?? ol ?? table?.body.flat() ?? []

/** All nodes that stand by themselves, in their order. */
export const placedNodes = (content: readonly PdfNode[]): PdfNode[] =>
  content.flatMap((node) => [node, ...placedNodes(innerNodes(node))])

const SLACK = 1.02

function isCutOff({ positions = [], __height: height = 0 }: PdfNode & { readonly __height?: number }): boolean {
  const [first] = positions
  if (!first) return true
  const isOnOnePage = positions.every(({ pageNumber }) => pageNumber === first.pageNumber)
  return isOnOnePage && height > SLACK * first.pageInnerHeight
}

/** The words for which the writer has found no place. */
export const countUnplacedWords = (content: readonly PdfNode[]): number =>
  placedNodes(content)
    .filter((node) => node.text !== undefined && isCutOff(node))
    .reduce((count, { text }) => count + (wordsOf(text as PlacedText).match(/\S*[\p{L}\p{N}]\S*/gu)?.length ?? 0), 0)
