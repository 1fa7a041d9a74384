import type { Element, Root } from 'hast'
import { DOCUMENT_FOOTNOTES_MARKER } from '../document-numbering'
import { elementNode, type MarkdownNode, textNode, visitNodes } from '../markdown-tree'

const NOTE = 'user-content-fn-'
const REFERENCE = 'user-content-fnref-'

const keyOf = (identifier: string | null | undefined) => (identifier ?? '').toLowerCase()

/** The notes that the text itself defines. */
export function footnoteIdentifiers(tree: MarkdownNode): ReadonlySet<string> {
  const identifiers = new Set<string>()
  visitNodes(tree, ({ type, identifier }) => {
    if (type === 'footnoteDefinition') identifiers.add(keyOf(identifier))
  })
  return identifiers
}

/** The number of a note that another piece of the document defines. */
export function documentFootnoteReference(identifier: string): MarkdownNode {
  const id = encodeURIComponent(keyOf(identifier))
  const link = elementNode(
    'orvekFootnoteLink',
    'a',
    { href: `#${NOTE}${id}`, id: REFERENCE + id, dataFootnoteRef: '', ariaDescribedBy: ['footnote-label'] },
    [textNode(identifier)],
  )
  return elementNode('orvekFootnoteReference', 'sup', { className: ['orvek-fnref'] }, [link])
}

function noteItem({ identifier, children = [] }: MarkdownNode, number: number): MarkdownNode {
  const id = encodeURIComponent(keyOf(identifier))
  const back = elementNode(
    'orvekFootnoteBack',
    'a',
    {
      href: `#${REFERENCE}${id}`,
      dataFootnoteBackref: '',
      ariaLabel: `Back to reference ${number}`,
      className: ['data-footnote-backref'],
    },
    [textNode('↩')],
  )
  const last = children.at(-1)
  const content =
    last?.type === 'paragraph'
      ? [...children.slice(0, -1), { ...last, children: [...(last.children ?? []), textNode(' '), back] }]
      : [...children, back]
  return elementNode('orvekNote', 'li', { id: NOTE + id, value: String(number) }, content)
}

/** Takes the document's notes out of this piece. They are listed at its end when it holds the marker. */
export function documentFootnotesSection(tree: MarkdownNode, numbers: ReadonlyMap<string, number>): void {
  const isMarker = ({ type, value = '' }: MarkdownNode) => type === 'html' && value.trim() === DOCUMENT_FOOTNOTES_MARKER
  const isNote = ({ type, identifier }: MarkdownNode) => type === 'footnoteDefinition' && numbers.has(keyOf(identifier))
  const blocks = tree.children ?? []
  const notes = new Map<number, MarkdownNode>()
  for (const note of blocks.some(isMarker) ? blocks.filter(isNote) : []) {
    const number = numbers.get(keyOf(note.identifier)) ?? 0
    if (!notes.has(number)) notes.set(number, note)
  }
  tree.children = blocks.filter((node) => !isMarker(node) && !isNote(node))
  if (notes.size === 0) return

  const items = [...notes].sort(([one], [other]) => one - other).map(([number, note]) => noteItem(note, number))
  const heading = elementNode('orvekNotesLabel', 'h2', { id: 'footnote-label', className: ['sr-only'] }, [
    textNode('Footnotes'),
  ])
  tree.children.push(
    elementNode('orvekNotes', 'section', { dataFootnotes: true, className: ['footnotes'] }, [
      heading,
      elementNode('orvekNotesList', 'ol', {}, items),
    ]),
  )
}

function decoded(id: string): string {
  try {
    return decodeURIComponent(id)
  } catch {
    // A stray percent sign: the id counts as it stands.
    return id
  }
}

/** Puts the document's numbers in the place of those that count in this piece alone. */
export function renumberFootnotes(parent: Root | Element, numbers: ReadonlyMap<string, number>): void {
  for (const child of parent.children) {
    if (child.type !== 'element') continue
    const { tagName, properties } = child
    const numberOf = (id: unknown, prefix: string) =>
      typeof id === 'string' && id.startsWith(prefix) ? numbers.get(decoded(id.slice(prefix.length))) : undefined
    const isReference = tagName === 'a' && properties.dataFootnoteRef !== undefined
    const referred = isReference ? numberOf(properties.href, `#${NOTE}`) : undefined
    const listed = tagName === 'li' ? numberOf(properties.id, NOTE) : undefined
    if (referred !== undefined) child.children = [{ type: 'text', value: String(referred) }]
    if (listed !== undefined) properties.value = String(listed)
    renumberFootnotes(child, numbers)
  }
}
