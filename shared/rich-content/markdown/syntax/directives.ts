import type { Properties } from 'hast'
import { elementNode, type MarkdownNode, plainTextOf, rewriteChildren, sourceOf, textNode } from '../markdown-tree'
import { buildCallout, type CalloutFold, calloutFromQuote, calloutTypeOf } from './callouts'
import { tocElement } from './table-of-contents'
import { textDirective } from './text-directives'

interface Container {
  readonly name: string
  readonly attributes: Readonly<Record<string, string | null | undefined>>
  readonly label: readonly MarkdownNode[]
  readonly body: readonly MarkdownNode[]
}

const withId = ({ id }: Container['attributes']): Properties => (id ? { id } : {})

const paragraph = (children: readonly MarkdownNode[]): MarkdownNode[] =>
  children.length > 0 ? [{ type: 'paragraph', children: [...children] }] : []

const labelText = (label: readonly MarkdownNode[]) => label.map(plainTextOf).join('').trim()

/** Frames that say where things stand, rather than what they mean. */
const LAYOUTS: Readonly<Record<string, (container: Container) => MarkdownNode>> = {
  details: ({ attributes, label, body }) =>
    elementNode('orvekDetails', 'details', { ...withId(attributes), ...('open' in attributes && { open: true }) }, [
      elementNode('orvekSummary', 'summary', {}, label.length > 0 ? label : [textNode('Details')]),
      elementNode('orvekDetailsBody', 'div', { className: ['orvek-details-body'] }, body),
    ]),
  columns: ({ attributes, body }) => {
    const columns = body.filter(({ type }) => type === 'orvekColumn').length
    const className = ['orvek-columns', 'my-4', 'grid', 'gap-4', columns >= 3 ? 'md:grid-cols-3' : 'md:grid-cols-2']
    return elementNode('orvekColumns', 'div', { className, ...withId(attributes) }, body)
  },
  column: ({ label, body }) =>
    elementNode('orvekColumn', 'div', { className: ['orvek-column', 'min-w-0'] }, [...paragraph(label), ...body]),
  tabs: ({ attributes, body }) => {
    const tabs = body.filter(({ type }) => type === 'orvekTab')
    const labels = tabs.map(({ data }, index) => data?.hProperties?.dataLabel || `Tab ${index + 1}`)
    return elementNode('orvekTabs', 'orvek-tabs', { dataLabels: JSON.stringify(labels), ...withId(attributes) }, tabs)
  },
  tab: ({ attributes, label, body }) =>
    elementNode(
      'orvekTab',
      'orvek-tab',
      { dataLabel: labelText(label) || attributes.title || attributes.label || '' },
      body,
    ),
  figure: (container) => numberedFrame('fig', 'orvek-figure', container),
  table: (container) => numberedFrame('tbl', 'orvek-table-figure', container),
  aside: ({ attributes, label, body }) => {
    const title = label.length > 0 ? [{ type: 'strong', children: [...label] }] : []
    const className = ['orvek-aside', 'my-4', 'rounded-lg', 'bg-fill-secondary', 'px-4', 'py-3', 'text-sm']
    return elementNode('orvekAside', 'aside', { className, ...withId(attributes) }, [...paragraph(title), ...body])
  },
  toc: () => tocElement(),
}

function numberedFrame(kind: 'fig' | 'tbl', className: string, { attributes, label, body }: Container): MarkdownNode {
  const figure = elementNode('orvekFigure', 'figure', { className: [className, 'my-4'], ...withId(attributes) }, body)
  return { ...figure, data: { ...figure.data, figure: { kind, caption: label, id: attributes.id || null } } }
}

export const isLayoutName = (name: string): boolean => Object.hasOwn(LAYOUTS, name.toLowerCase())

function foldOf(attributes: Container['attributes']): CalloutFold {
  if (!('fold' in attributes)) return 'none'
  return attributes.fold === 'open' ? 'open' : 'closed'
}

function containerDirective(directive: MarkdownNode): MarkdownNode {
  const name = directive.name?.toLowerCase() ?? ''
  const attributes = directive.attributes ?? {}
  const [first, ...others] = directive.children ?? []
  const hasLabel = first?.data?.directiveLabel === true
  const label = hasLabel ? (first.children ?? []) : []
  const body = hasLabel ? others : (directive.children ?? [])
  const type = isLayoutName(name) ? undefined : calloutTypeOf(name)
  if (type) return buildCallout({ type, title: label, fold: foldOf(attributes), body, position: directive.position })

  const draw = isLayoutName(name) ? LAYOUTS[name] : undefined
  const element =
    draw?.({ name, attributes, label, body }) ??
    elementNode(
      'orvekDirective',
      'div',
      { className: ['orvek-directive'], dataDirective: name, ...withId(attributes) },
      [...paragraph(label), ...body],
    )
  return { ...element, position: directive.position }
}

/** `::toc` makes a box of contents. Any other line of this kind is somebody's text. */
function leafDirective(directive: MarkdownNode, source: string): MarkdownNode {
  if (directive.name?.toLowerCase() === 'toc') return { ...tocElement(), position: directive.position }
  const written = textNode(sourceOf(directive, source) ?? `::${directive.name}`)
  return { type: 'paragraph', children: [written], position: directive.position }
}

const STRAY_CLOSER = /^\s*:{3,}\s*$/

function isStrayCloser({ type, children = [] }: MarkdownNode): boolean {
  const [only, ...others] = children
  return type === 'paragraph' && only?.type === 'text' && others.length === 0 && STRAY_CLOSER.test(only.value ?? '')
}

/** All directives and callouts. Those inside others come first. */
export const ownDirectives = (tree: MarkdownNode, source: string): void =>
  rewriteChildren(tree, (node) => {
    if (node.type === 'textDirective') return [textDirective(node, source)]
    if (node.type === 'leafDirective') return [leafDirective(node, source)]
    if (node.type === 'containerDirective') return [containerDirective(node)]
    if (isStrayCloser(node)) return []
    const callout = node.type === 'blockquote' ? calloutFromQuote(node) : undefined
    return callout && [callout]
  })
