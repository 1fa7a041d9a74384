import type { Element, Root } from 'hast'
import type { DocumentNumbering } from '../document-numbering'
import type { ParseFile } from '../late-engines/parse-data'
import { nodeText } from '../node-text'
import { plainWords } from '../tasks/task-words'
import { renumberFootnotes } from './document-footnotes'
import { DEEPEST_TOC_HEADING, type TocEntry, tocList } from './table-of-contents'

const HEADING = /^h([1-6])$/
const TASK = /^[ \t>]*(?:[-*+]|\d+[.)])[ \t]+\[[ xX]\][ \t]*/
const NOTES_LOOK = ['orvek-footnotes', 'mt-8', 'border-t', 'border-border', 'pt-4', 'text-sm', 'text-muted-foreground']
const ANCHOR_LOOK = ['ms-1', 'select-none', 'font-normal', 'opacity-0', 'transition-opacity', '[:hover>&]:opacity-60']

const classesOf = ({ properties }: Element) => (Array.isArray(properties.className) ? properties.className : [])

const anchorTo = (id: string): Element => ({
  type: 'element',
  tagName: 'a',
  properties: {
    href: `#${id}`,
    ariaHidden: 'true',
    tabIndex: -1,
    title: 'Link to this section',
    dataHeadingAnchor: '',
    dataContentChrome: '',
    className: ANCHOR_LOOK,
  },
  children: [{ type: 'text', value: '#' }],
})

function checkboxOf(item: Element): Element | undefined {
  for (const child of item.children) {
    if (child.type !== 'element') continue
    if (child.tagName === 'input') return child
    if (child.tagName === 'p') return checkboxOf(child)
  }
  return undefined
}

/** What the task's own line says, by which it is found again in the text. */
function taskText(item: Element, source: string): string {
  const start = item.position?.start.offset
  if (start === undefined) return nodeText(item).trim()
  const lineEnd = source.indexOf('\n', start)
  return source
    .slice(start, lineEnd === -1 ? undefined : lineEnd)
    .replace(TASK, '')
    .trim()
}

/** What can be said only once the whole text is read: contents, places of tasks, links to headings. */
export function documentFinishing(numbering: DocumentNumbering | null) {
  return (tree: Root, file: ParseFile & { readonly value: unknown }): void => {
    const source = String(file.value)
    const headings: TocEntry[] = []
    const contents: Element[] = []
    let tasks = 0
    const alike = new Map<string, Element[]>()

    function finish(element: Element): void {
      const { tagName, properties } = element
      const classes = classesOf(element)
      const depth = Number(HEADING.exec(tagName)?.[1] ?? 0)
      const id = typeof properties.id === 'string' ? properties.id : ''
      if (depth > 0 && id !== '' && id !== 'footnote-label' && !classes.includes('sr-only')) {
        headings.push({ id, depth, text: nodeText(element).trim() })
        element.children.push(anchorTo(id))
      }
      if (tagName === 'orvek-toc') contents.push(element)
      const box = classes.includes('task-list-item') ? checkboxOf(element) : undefined
      if (box) {
        const text = taskText(element, source)
        const words = plainWords(text)
        const same = alike.get(words) ?? []
        alike.set(words, same)
        Object.assign(box.properties, { dataTaskIndex: tasks++, dataTaskText: text, dataTaskAlikePlace: same.length })
        same.push(box)
      }
      if (tagName === 'section' && properties.dataFootnotes !== undefined) {
        properties.className = [...classes, ...NOTES_LOOK]
      }
      if (tagName === 'table' && !element.data?.orvekRawHtmlTable) markTable(element, source)
      for (const child of element.children) if (child.type === 'element') finish(child)
    }
    for (const child of tree.children) if (child.type === 'element') finish(child)
    for (const same of alike.values()) for (const box of same) box.properties.dataTaskAlikeCount = same.length

    const listed = headings.filter(({ depth }) => depth <= DEEPEST_TOC_HEADING)
    for (const element of contents) {
      element.properties.dataTocCount = listed.length
      element.children = listed.length > 0 ? [tocList(listed)] : []
    }
    if (numbering && numbering.footnotes.size > 0) renumberFootnotes(tree, numbering.footnotes)
  }
}

/**
 * A table keeps what it was written as, for whoever draws or edits it from that. Its places count in the text that the
 * parser has read, which no surface holds.
 */
function markTable(table: Element, source: string): void {
  const start = table.position?.start.offset
  const end = table.position?.end.offset
  if (start === undefined || end === undefined || end <= start) return
  const written = source.slice(start, end)
  // In a quote or a list, all lines but the first have what stands in front of it.
  const isInside = (table.position?.start.column ?? 1) > 1
  const orvekTableSource = isInside ? written.replace(/\n(?:[ \t]*>)*[ \t]*/g, '\n') : written
  table.data = Object.assign(table.data ?? { position: {} }, { orvekTableSource })
}
