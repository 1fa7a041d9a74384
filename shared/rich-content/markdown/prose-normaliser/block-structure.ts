import type { Root } from 'mdast'
import remarkParse from 'remark-parse'
import { type Processor, unified } from 'unified'
import { heavyParagraphsSyntax } from '../heavy-paragraphs'
import { asNode, type MarkdownNode } from '../markdown-tree'
import { parserWork } from '../parse-markdown'
import { gfmSyntax } from '../syntax-extensions'

const processor = unified()
  .use(remarkParse)
  .use(heavyParagraphsSyntax)
  .use(gfmSyntax, { singleTilde: true })
  .freeze() as unknown as Processor

function wordOf({ type, depth, ordered, children = [] }: MarkdownNode & { ordered?: boolean }): string | undefined {
  switch (type) {
    case 'list':
      return `${ordered ? 'ol' : 'ul'}${children.length}`
    case 'table':
      return `table${children.length}`
    case 'blockquote':
      return 'quote'
    case 'heading':
      return `h${depth}`
    case 'footnoteDefinition':
      return `note${children.length}`
    default:
      return undefined
  }
}

const wordsOf = (node: MarkdownNode): string[] => {
  const word = wordOf(node)
  return [...(word ? [word] : []), ...(node.children ?? []).flatMap(wordsOf)]
}

/** Sums up which lists, tables, quotes and headings a text has, so that two texts can be compared. */
export function blockStructureSignature(text: string): string {
  parserWork.characters += text.length
  return wordsOf(asNode(processor.parse(text) as unknown as Root)).join(' ')
}

/** A line that no block above can go on with, when a blank one stands between. */
const NEW_SECTION = /^(?:[^\s|>:+*\d-]|\*\*|\d+(?![\d.)]))/

/** Where parts of the text begin that can be compared by themselves. */
function sectionStarts(lines: readonly string[]): number[] {
  return lines.flatMap((line, index) =>
    index === 0 || (lines[index - 1]?.trim() === '' && NEW_SECTION.test(line)) ? [index] : [],
  )
}

const MOST_KEPT = 200
const kept = new Map<string, boolean>()

function hasSameStructure(before: string, after: string): boolean {
  const key = `${before}\u0000${after}`
  const isSame = kept.get(key) ?? blockStructureSignature(before) === blockStructureSignature(after)
  kept.delete(key)
  kept.set(key, isSame)
  const oldest = kept.size > MOST_KEPT ? kept.keys().next().value : undefined
  if (oldest !== undefined) kept.delete(oldest)
  return isSame
}

/**
 * The lines after a repair, or as they were when it would make other blocks of them. A repair gives a line for each line; one
 * may hold a line break. Only what it has changed is parsed.
 */
export function guardStructure(before: readonly string[], after: readonly string[]): readonly string[] {
  const starts = sectionStarts(before)
  const isKept = starts.every((start, index) => {
    const [old, repaired] = [before, after].map((lines) => lines.slice(start, starts[index + 1]).join('\n'))
    return old === repaired || hasSameStructure(old ?? '', repaired ?? '')
  })
  return isKept ? after : before
}
