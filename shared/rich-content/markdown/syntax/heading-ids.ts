/*
 * Gives the headings of a tree their ids: one written at the end of a heading wins, otherwise its
 * words are made into a slug. Headings without words or own id get none.
 */
import { trailingHeadingId } from '@quendal/rich-content/streaming-repair/tails'
import GithubSlugger from 'github-slugger'
import { type MarkdownNode, plainTextOf, visitNodes } from '../markdown-tree'
import { withoutEscapeMarks } from './escape-marks'

/** The id that a heading brings, taken off its last text. */
function takeOwnId(heading: MarkdownNode): string | undefined {
  const last = heading.children?.at(-1)
  const own = last?.type === 'text' ? trailingHeadingId(last.value ?? '') : undefined
  if (!last || !own) return undefined
  last.value = last.value?.slice(0, own.index)
  return own.id
}

/** `# Costs {#costs}`, else an id made of the heading's words. */
export function headingIds(tree: MarkdownNode): void {
  const headings: MarkdownNode[] = []
  visitNodes(tree, (node) => {
    if (node.type === 'heading') headings.push(node)
  })
  const slugger = new GithubSlugger()
  const ownIds = headings.map(takeOwnId)
  // Own ids are reserved before any slug is made, wherever they stand. With "# Costs" above "#
  // Rent {#costs}", the first heading becomes "costs-1".
  for (const id of ownIds) if (id !== undefined) slugger.slug(id, true)
  for (const [index, heading] of headings.entries()) {
    const words = withoutEscapeMarks(plainTextOf(heading)).trim()
    const id = ownIds[index] ?? (words === '' ? '' : slugger.slug(words))
    if (id !== '') heading.data = { ...heading.data, hProperties: { ...heading.data?.hProperties, id } }
  }
}
