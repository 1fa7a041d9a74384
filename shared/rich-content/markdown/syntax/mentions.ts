import { isUuid } from '@quendal/kit/format'
import { elementNode, type MarkdownNode, plainTextOf, rewriteChildren, textNode } from '../markdown-tree'

/** `mention:user/<id>`, `mention:date/2026-03-05` or `mention:<kind>/<id>`. */
const MENTION = /^mention:([A-Za-z][\w-]*)\/([^/?#]+)$/
const DATE = /^\d{4}-(?:0[1-9]|1[0-2])-(?:0[1-9]|[12]\d|3[01])$/

/** The person, day or record that a link names; nothing for an ordinary link. */
function mentionFromLink(link: MarkdownNode): MarkdownNode | undefined {
  const [, kind = '', id = ''] = MENTION.exec(link.url ?? '') ?? []
  const label = plainTextOf(link).trim()
  if (kind === '' || label === '') return undefined
  const mention = (dataKind: string, dataId: string) =>
    elementNode('orvekMention', 'orvek-mention', { dataKind, dataId, dataLabel: label }, [textNode(label)])
  if (kind === 'date') return DATE.test(id) ? mention('date', id) : undefined
  if (!isUuid(id)) return undefined
  if (kind === 'user') return mention('person', id.toLowerCase())
  return elementNode(
    'orvekWikilink',
    'orvek-wikilink',
    { dataTarget: `${kind}:${id.toLowerCase()}`, dataAlias: label, dataMention: '' },
    [textNode(label)],
  )
}

export const mentions = (tree: MarkdownNode): void =>
  rewriteChildren(tree, (node) => {
    const mention = node.type === 'link' ? mentionFromLink(node) : undefined
    return mention && [mention]
  })
