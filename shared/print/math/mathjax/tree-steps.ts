import { type MmlNode, TextNode } from '@mathjax/src/js/core/MmlTree/MmlNode.js'
import type ParseOptions from '@mathjax/src/js/input/tex/ParseOptions.js'
import { withOrdinaryArrows } from '../chemistry-arrows'
import { styledLetters } from '../letter-styles'

/** Changes a formula's tree before it is written or drawn. */
export type TreeStep = (formula: { readonly data: ParseOptions }) => void

/** The library notes at each element what it was made of, which would double a document. */
export const withoutSourceNotes: TreeStep = ({ data: { root } }) =>
  root.walkTree((node) => node.attributes?.unset('data-latex'))

/** MathML is drawn in the reader's own font. */
export const useOrdinaryArrows: TreeStep = ({ data: { root } }) => {
  for (const { childNodes } of root.findNodes('mo'))
    for (const text of childNodes) if (text instanceof TextNode) text.setText(withOrdinaryArrows(text.getText()))
}

/** Most browsers, and other programs, draw a plain R for a real number's that is only marked as such. */
export const writeStylesAsLetters: TreeStep = ({ data: { root } }) => {
  for (const kind of ['mi', 'mn']) {
    for (const { attributes, childNodes } of root.findNodes(kind)) {
      const variant = String(attributes.getExplicit('mathvariant')).replace(/^-tex-(bold-)?calligraphic$/, '$1script')
      const letters = childNodes.filter((text) => text instanceof TextNode)
      const styled = letters.map((text) => styledLetters(text.getText(), variant))
      if (styled.length === 0 || styled.includes(undefined)) continue
      for (const [index, text] of letters.entries()) text.setText(styled[index] ?? '')
      attributes.unset('mathvariant')
    }
  }
}

const ALMOST_NOTHING = '0.01em'

/** Engines leave out what has no height or no width. Every digit below the letters of chemistry is set without a height. */
export const keepFlatPartsVisible: TreeStep = ({ data: { root } }) => {
  for (const { attributes } of root.findNodes('mpadded'))
    for (const side of ['width', 'height'])
      if (Number(attributes.getExplicit(side)) === 0) attributes.set(side, ALMOST_NOTHING)
}

/** How far the number of an equation stands off. */
const TAG_DISTANCE = '2em'

/**
 * The library sets tables as wide as the page, with the numbers of equations at its edge. A drawing has no page, so its
 * tables take the width they need, and the numbers stand in a last column.
 */
export const setTagsInLine: TreeStep = ({ data: { root } }) => {
  for (const table of root.findNodes('mtable')) {
    table.attributes.unset('width')
    const rows = table.childNodes
    if (!rows.some((row) => row.isKind('mlabeledtr'))) continue
    const cellsOf = (row: MmlNode) => (row.isKind('mlabeledtr') ? row.childNodes.slice(1) : row.childNodes)
    const columns = Math.max(...rows.map((row) => cellsOf(row).length))
    table.setChildren(rows.map((row) => withTagLast(row, cellsOf(row), columns)))
    const spacings = String(table.attributes.get('columnspacing') ?? '').split(/\s+/)
    const before = Array.from({ length: columns - 1 }, (_, column) => spacings[column] ?? spacings.at(-1))
    table.attributes.set('columnspacing', [...before, TAG_DISTANCE].join(' '))
  }
}

function withTagLast(row: MmlNode, cells: readonly MmlNode[], columns: number): MmlNode {
  if (!row.isKind('mlabeledtr')) return row
  const [tag] = row.childNodes
  tag?.attributes.unset('id')
  const empty = Array.from({ length: columns - cells.length }, () => row.factory.create('mtd'))
  const withTag = row.factory.create('mtr')
  withTag.setChildren([...cells, ...empty, ...(tag ? [tag] : [])])
  return withTag
}
