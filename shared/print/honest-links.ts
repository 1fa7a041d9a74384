import { linkWordsInstead } from '@quendal/rich-content/copy/link-words'
import type { Element, ElementContent, Root } from 'hast'
import type { DocumentInline } from './document/tree/document-tree'
import { plainText } from './document/tree/plain-text'

/** The link of a document. All of them are made here. */
export function honestLink(url: string, children: readonly DocumentInline[]): DocumentInline {
  const instead = linkWordsInstead(plainText(children), url)
  return { type: 'link', url, children: instead === undefined ? children : [{ type: 'text', value: instead }] }
}

export type Read = (text: string) => string

/** All that the element says, with the words of its pictures. */
const saidBy = ({ children, properties: { alt } }: Element, read: Read): string =>
  children
    .map((child) => (child.type === 'element' ? saidBy(child, read) : child.type === 'text' ? read(child.value) : ''))
    .concat(typeof alt === 'string' ? alt : '')
    .join('')

/** The same for all links of a page. `read` gives the words of a text in which something else stands for some of them. */
export function keepLinksHonest(parent: Root | Element, read: Read = (text) => text): void {
  for (const child of parent.children as ElementContent[]) {
    if (child.type !== 'element') continue
    keepLinksHonest(child, read)
    const { href } = child.properties
    if (child.tagName !== 'a' || typeof href !== 'string') continue
    const instead = linkWordsInstead(saidBy(child, read), href)
    if (instead !== undefined) child.children = [{ type: 'text', value: instead }]
    delete child.properties.title
    // Screen readers would say it in place of the link's words.
    delete child.properties.ariaLabel
    delete child.properties.ariaLabelledBy
  }
}
