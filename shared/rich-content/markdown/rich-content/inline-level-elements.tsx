import { cn } from '@quendal/design-system/cn'
import type { Element } from 'hast'
import type { ComponentProps, ComponentType } from 'react'
import type { ElementNodeProps, MarkdownComponents } from '../element-components'
import { INLINE_BLOCK_SUBSTITUTES } from '../prose/inline-block-substitutes'
import { PROSE_INLINE_ELEMENTS } from '../prose/inline-elements'
import { isHeadingAnchor } from '../prose/links/prose-anchor'
import { THICK_RULE_MARK } from '../prose-normaliser/thick-rule-mark'

type SpanProps = ComponentProps<'span'> & ElementNodeProps
type AnchorProps = ComponentProps<'a'> & ElementNodeProps

const NO_BREAK_SPACE = '\u00a0'

const span = (look: string, attributes: ComponentProps<'span'> = {}) =>
  function InlineElement({ className, children }: SpanProps) {
    return (
      <span {...attributes} className={cn(look, className)}>
        {children}
      </span>
    )
  }

/** A span that stands for a block. Several below one another are drawn as blocks; one alone stays in its line. */
const block = (look: string, attributes: ComponentProps<'span'> = {}) =>
  span(look, { 'data-rc-block': '', ...attributes } as ComponentProps<'span'>)

function onlyTextOf(node: Element | undefined): string | undefined {
  const [first, ...others] = node?.children ?? []
  return first?.type === 'text' && others.length === 0 ? first.value : undefined
}

const InlineParagraph = block('rc-inline-p')

function Paragraph(props: SpanProps) {
  const text = onlyTextOf(props.node)
  if (text === NO_BREAK_SPACE) return <span className="block h-[0.4em]" />
  if (text === THICK_RULE_MARK) {
    // biome-ignore lint/a11y/useSemanticElements: a rule of its own can't stand in a line.
    return <span role="separator" className="my-1 block h-[3px] rounded-full bg-system-blue" />
  }
  return <InlineParagraph {...props} />
}

const Heading = block('font-semibold')
const CELL = 'table-cell border border-border px-1.5 py-0.5 text-start'

const ProseLink = PROSE_INLINE_ELEMENTS.a as ComponentType<AnchorProps>

/** Draws all markdown in spans, so that it can stand in a sentence, a heading or a table's cell. */
export const INLINE_LEVEL_ELEMENTS: MarkdownComponents = {
  ...PROSE_INLINE_ELEMENTS,
  ...INLINE_BLOCK_SUBSTITUTES,
  a: (props: AnchorProps) => (isHeadingAnchor(props) ? null : <ProseLink {...props} />),
  blockquote: block('block border-border border-s-2 ps-2 text-muted-foreground italic'),
  div: span('block'),
  h1: Heading,
  h2: Heading,
  h3: Heading,
  h4: Heading,
  h5: Heading,
  h6: Heading,
  hr: block('my-1 block border-border border-t', { role: 'separator' }),
  li: span('list-item'),
  ol: block('block list-inside list-decimal'),
  p: Paragraph,
  pre: block(
    'block overflow-x-auto whitespace-pre-wrap rounded-sm bg-fill-secondary px-1.5 py-1 font-mono text-[0.9em]',
  ),
  table: block('table border-collapse text-[0.9em]', { role: 'table' }),
  tbody: span('table-row-group', { role: 'rowgroup' }),
  td: span(CELL, { role: 'cell' }),
  th: span(CELL, { role: 'columnheader' }),
  thead: span('table-header-group font-semibold', { role: 'rowgroup' }),
  tr: span('table-row', { role: 'row' }),
  ul: block('block list-inside list-disc'),
}

/** For a text inside a link or a button: its own links lead nowhere. */
export const LINKLESS_ELEMENTS: MarkdownComponents = {
  ...INLINE_LEVEL_ELEMENTS,
  a: (props: AnchorProps) => (isHeadingAnchor(props) ? null : <span data-rc-link-text="">{props.children}</span>),
}
