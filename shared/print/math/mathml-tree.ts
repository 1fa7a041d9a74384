// Reads MathML for writers that build formulas anew in a format of their own.
import { decodeHtmlEntities } from '@quendal/rich-content/html-text/entities'
import { withOrdinaryArrows } from './chemistry-arrows'

export interface MathNode {
  readonly tag: string
  readonly attrs: Readonly<Record<string, string>>
  readonly children: readonly MathNode[]
  /** The characters directly inside. */
  readonly text: string
}

/**
 * A node while it is still being filled. Callers get the same objects back under the readonly
 * type.
 */
interface OpenNode extends MathNode {
  readonly children: OpenNode[]
  text: string
}

/**
 * A tag with attributes in double quotes, a single "<", or a run of text. The second form keeps a
 * "<" that begins no readable tag as text, so no character is skipped.
 */
const PIECE = /<(\/?)([\w:-]+)((?:\s+[\w:-]+\s*=\s*"[^"]*")*)\s*(\/?)>|<|[^<]+/g
const ATTRIBUTE = /([\w:-]+)\s*=\s*"([^"]*)"/g
const createNode = (tag: string, attributes = ''): OpenNode => ({
  tag: tag.replace(/^m:/, ''),
  attrs: Object.fromEntries(
    Array.from(attributes.matchAll(ATTRIBUTE), ([, name = '', value = '']) => [name, decodeHtmlEntities(value)]),
  ),
  children: [],
  text: '',
})

/** Elements in which blanks count. */
const KEEPS_BLANKS = new Set(['mtext', 'mo'])

export function parseMathML(markup: string): MathNode {
  const root = createNode('#root')
  const open = [root]
  for (const [piece, slash, tag, attributes, isEmpty] of markup.matchAll(PIECE)) {
    const inner = open.at(-1) ?? root
    if (tag === undefined) {
      const text = decodeHtmlEntities(piece)
      // Blanks between elements are mere layout and are dropped, except inside the two elements in
      // which they count.
      if (/\S/.test(text) || KEEPS_BLANKS.has(inner.tag))
        inner.text += inner.tag === 'mo' ? withOrdinaryArrows(text) : text
    } else if (slash) {
      // The root stays on the stack, so surplus closing tags do no harm.
      if (open.length > 1) open.pop()
    } else {
      const node = createNode(tag, attributes)
      inner.children.push(node)
      if (!isEmpty) open.push(node)
    }
  }
  // What follows the first outermost element is left out. Without an element the root itself is
  // returned, with whatever text it gathered.
  return root.children[0] ?? root
}

/** All characters of the node, in their order. */
export const mathNodeText = ({ children, text }: MathNode): string =>
  children.length === 0 ? text : children.map(mathNodeText).join('')
