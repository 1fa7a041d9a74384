import { elementNode, type MarkdownNode, onlyChildOf, rewriteChildren, textNode } from '../markdown-tree'
import { withoutEscapeMarks } from './escape-marks'

/** `[[target]]` or `[[target|alias]]`, and with a `!` before it the note itself. Nothing when it names no target. */
export function wikiLink(inner: string, isEmbed: boolean): MarkdownNode | undefined {
  const [target = '', ...rest] = withoutEscapeMarks(inner).split('|')
  const alias = rest.join('|').trim()
  if (target.trim() === '') return undefined
  return elementNode(
    isEmbed ? 'orvekEmbed' : 'orvekWikilink',
    isEmbed ? 'orvek-embed' : 'orvek-wikilink',
    { dataTarget: target.trim(), ...(alias !== '' && { dataAlias: alias }) },
    [textNode(alias || target.trim())],
  )
}

/** An embedded note that stands alone shows its text. */
export const blockEmbeds = (tree: MarkdownNode): void =>
  rewriteChildren(tree, (node) => {
    const embed = node.type === 'paragraph' ? onlyChildOf(node) : undefined
    if (embed?.type !== 'orvekEmbed') return undefined
    const hProperties = { ...embed.data?.hProperties, dataBlock: '' }
    return [{ ...embed, data: { ...embed.data, hProperties }, position: node.position }]
  })
