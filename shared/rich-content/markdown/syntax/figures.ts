/*
 * Turns titled pictures into figures and numbers the figures, tables and equations of a tree.
 * imageFigures leaves a figure record in a node's data, and numberFigures later reads such
 * records, adds the captions and returns a map from label to shown text for the references. It has
 * to run after the headings have their ids, since it reads those too. A given document numbering
 * goes before the counts made here, so that a piece of a document can show the numbers of the
 * whole.
 */
import type { DocumentNumbering, LabelledPart } from '../document-numbering'
import {
  elementNode,
  type FigureRecord,
  type MarkdownNode,
  onlyChildOf,
  plainTextOf,
  rewriteChildren,
  textNode,
} from '../markdown-tree'
import { numberEquation } from './equations'

/** A picture with a title that stands alone becomes a figure with that caption. */
export const imageFigures = (tree: MarkdownNode): void =>
  rewriteChildren(
    tree,
    (node) => {
      const image = node.type === 'paragraph' ? onlyChildOf(node) : undefined
      // A blank title trims to nothing, and the picture then stays in its paragraph.
      const title = image?.type === 'image' ? image.title?.trim() : undefined
      if (!image || !title) return undefined
      const className = ['orvek-figure', 'my-4', 'text-center']
      const figure = elementNode('orvekFigure', 'figure', { className }, [image])
      const record: FigureRecord = { kind: 'fig', caption: [textNode(title)], id: null }
      return [{ ...figure, data: { ...figure.data, figure: record }, position: node.position }]
    },
    ({ type }) => type !== 'orvekFigure',
  )

/** By which a document's numbering finds the figures that have no label. */
const captionKey = (kind: FigureRecord['kind'], caption: string): string =>
  `${kind}:${caption.replace(/\s+/g, ' ').trim()}`

const WORDS = { fig: 'Figure', tbl: 'Table' } as const

function captionOf(display: string, caption: readonly MarkdownNode[]): MarkdownNode {
  const number = elementNode('orvekNumber', 'span', { className: ['font-semibold'], dataContentChrome: '' }, [
    textNode(`${display}.`),
  ])
  const className = ['mt-2', 'text-center', 'text-sm', 'text-muted-foreground']
  return elementNode('orvekCaption', 'figcaption', { className }, [
    number,
    ...(caption.length > 0 ? [textNode(' '), ...caption] : []),
  ])
}

/** Numbers figures, tables and equations, and gives what the text's references to them show. */
export function numberFigures(
  tree: MarkdownNode,
  numbering: DocumentNumbering | null,
): ReadonlyMap<string, LabelledPart> {
  // A copy, because labels found in this tree are added below and the numbering passed in must
  // stay as it is.
  const labels = new Map(numbering?.byLabel)
  const counts = { fig: 0, tbl: 0, eq: 0 }
  const uses = new Map<string, number>()

  function displayOf({ kind, caption, id }: FigureRecord): string {
    // Counts even where the document's numbering decides. If the first figure is known as "Figure
    // 4", a second one that the numbering doesn't know still becomes "Figure 2".
    const own = `${WORDS[kind]} ${++counts[kind]}`
    if (id !== null) return numbering?.byLabel.get(id)?.display ?? own
    const key = captionKey(kind, caption.map(plainTextOf).join(''))
    // Equal captions take the document's numbers in turn: the first use reads place 0, the next
    // place 1. Past the end of the list the own count is used.
    const used = uses.get(key) ?? 0
    const display = numbering?.byCaption.get(key)?.[used]
    if (display !== undefined) uses.set(key, used + 1)
    return display ?? own
  }

  function number(parent: MarkdownNode): void {
    const { children = [] } = parent
    for (let index = 0; index < children.length; index++) {
      const node = children[index]
      if (!node) continue
      // The record is taken off the data that is written back, so a second walk would not number
      // the same figure again.
      const { figure, ...data } = node.data ?? {}
      if (figure) {
        const display = displayOf(figure)
        if (figure.id !== null) labels.set(figure.id, { kind: figure.kind, display })
        node.data = { ...data, hProperties: { ...data.hProperties, dataXrefLabel: display } }
        const caption = captionOf(display, figure.caption)
        node.children =
          figure.kind === 'tbl' ? [caption, ...(node.children ?? [])] : [...(node.children ?? []), caption]
      }
      const headingId = node.type === 'heading' ? data.hProperties?.id : undefined
      // Headings have no number, so a reference to one shows the heading's words.
      if (typeof headingId === 'string' && headingId.startsWith('sec:')) {
        labels.set(headingId, { kind: 'sec', display: plainTextOf(node).trim() })
      }
      if (node.type === 'math' && node.value?.includes('\\label')) {
        const equation = numberEquation(node, (label) => {
          const known = numbering?.byLabel.get(label)
          const ownNumber = String(++counts.eq)
          // Known equations are displayed as "(3)", but numberEquation and the label below add the
          // brackets themselves, so they are taken off here.
          return known?.kind === 'eq' ? known.display.replace(/^\((.*)\)$/, '$1') : ownNumber
        })
        if (equation) {
          labels.set(equation.label, { kind: 'eq', display: `(${equation.number})` })
          children.splice(index, 0, equation.anchor)
          // The anchor now stands at index and the formula one place further. Without this step
          // the loop would come to the same formula again.
          index++
        }
      }
      number(node)
    }
  }
  number(tree)
  return labels
}
