import type { ESTree } from 'vite'
import type { NamedExpression, PageTreeNode } from '../../../shared/code-runtime/stored-page/page-tree.ts'
import { expressionOf } from './expressions.ts'
import { bare, lineOf, type Markup, type Reader, refuse } from './reader.ts'

/** As React reads it: lines are joined by one blank, and their edges do not count. */
function textOf(written: string): string {
  const lines = written.split(/\r\n|\n|\r/)
  const trimmed = lines.map((line, index) => {
    const start = index === 0 ? line : line.replace(/^[ \t]+/, '')
    return index === lines.length - 1 ? start : start.replace(/[ \t]+$/, '')
  })
  return trimmed.filter(Boolean).join(' ')
}

function characters(text: string, node: ESTree.JSXText | ESTree.StringLiteral, reader: Reader): string {
  return /&#?\w+;/.test(text) ? refuse(reader, node, 'Write the character itself, not its name.') : text
}

/** The markup of a page file as it is stored. */
export function markupOf(node: Markup, reader: Reader): PageTreeNode {
  const kids = node.children.flatMap((child) => childOf(child, reader))
  if (node.type === 'JSXFragment') return { t: 'frag', kids }

  const { name: tag, attributes } = node.openingElement
  if (tag.type !== 'JSXIdentifier') return refuse(reader, tag, 'An element has a plain name.')
  const { name } = tag
  const props = attributes.flatMap((attribute) => propOf(attribute, reader))
  const common = { props, kids, at: lineOf(reader.source, node) }
  const hasProp = (wanted: string) => props.some(([prop]) => prop === wanted)
  if (name === 'a' && hasProp('href')) return { t: 'prim', name: 'Link', ...common }
  if (name === 'img') return { t: 'prim', name: 'Image', ...common }
  if (/^[a-z]/.test(name)) return { t: 'el', tag: name, ...common }
  return { t: reader.parts.has(name) ? 'prim' : 'comp', name, ...common }
}

function childOf(child: ESTree.JSXChild, reader: Reader): PageTreeNode[] {
  switch (child.type) {
    case 'JSXText': {
      const v = textOf(characters(child.value, child, reader))
      return v ? [{ t: 'text', v }] : []
    }
    case 'JSXElement':
    case 'JSXFragment':
      return [markupOf(child, reader)]
    case 'JSXExpressionContainer':
      // An empty one holds a comment.
      return child.expression.type === 'JSXEmptyExpression' ? [] : [valueNode(child.expression, reader)]
    default:
      return refuse(reader, child, 'A page file has no spreads.')
  }
}

/** An expression in a place where something is drawn. */
export function valueNode(expression: ESTree.Expression, reader: Reader): PageTreeNode {
  const node = bare(expression)
  if (node.type === 'JSXElement' || node.type === 'JSXFragment') return markupOf(node, reader)
  if (node.type === 'Literal' && typeof node.value === 'string') return { t: 'text', v: node.value }
  return { t: 'x', e: expressionOf(node, reader), at: lineOf(reader.source, node) }
}

function propOf(attribute: ESTree.JSXAttributeItem, reader: Reader): NamedExpression[] {
  if (attribute.type !== 'JSXAttribute' || attribute.name.type !== 'JSXIdentifier') {
    return refuse(reader, attribute, 'An attribute has a plain name.')
  }
  const { name, value } = attribute
  // React asks for keys in lists. The site finds its own.
  if (name.name === 'key') return []
  if (value === null) return [[name.name, { k: 'lit', v: true }]]
  if (value.type === 'Literal') return [[name.name, { k: 'lit', v: characters(value.value, value, reader) }]]
  const written = value.type === 'JSXExpressionContainer' ? value.expression : value
  if (written.type === 'JSXEmptyExpression') return refuse(reader, attribute, 'This attribute has no value.')
  return [[name.name, expressionOf(written, reader)]]
}
