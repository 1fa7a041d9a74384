import { cn } from '@quendal/design-system/cn'
import type { Element } from 'hast'
import type { ComponentProps } from 'react'
import type { ElementNodeProps, MarkdownComponents } from '../element-components'
import { THICK_RULE_MARK } from '../prose-normaliser/thick-rule-mark'
import { CodeFence } from './code-fence'
import { directionOf } from './direction'
import { PROSE_INLINE_ELEMENTS } from './inline-elements'
import { numberIndent } from './number-indent'
import { ProseTable } from './prose-table'
import { QuoteCopyFrame } from './quote-copy-frame'

type ElementProps<Tag extends keyof React.JSX.IntrinsicElements> = ComponentProps<Tag> & ElementNodeProps

/** What the normaliser writes for an empty line that somebody meant. */
const SPACER = '\u00a0'

const hasClass = (node: Element | undefined, name: string) => {
  const names = node?.properties.className
  return Array.isArray(names) && names.includes(name)
}

function Paragraph({ node, className, ...props }: ElementProps<'p'>) {
  const only = node?.children.length === 1 ? node.children[0] : undefined
  const text = only?.type === 'text' ? only.value : undefined
  if (text === SPACER) return <div className="h-[0.75em]" />
  if (text === THICK_RULE_MARK) return <hr className="my-5 h-[3px] rounded-full border-0 bg-primary" />
  if (only?.type === 'element' && hasClass(only, 'katex')) {
    return <p {...props} className={cn('mb-4 text-center text-base last:mb-0', className)} />
  }
  const direction = directionOf(node)
  return (
    <p
      {...props}
      dir={direction.dir}
      className={cn('mb-2 last:mb-0', direction.className, 'leading-relaxed', className)}
    />
  )
}

function Quote({ node, className, ...props }: ElementProps<'blockquote'>) {
  const direction = directionOf(node)
  return (
    <QuoteCopyFrame>
      <blockquote
        {...props}
        dir={direction.dir}
        className={cn(
          'my-3 rounded-e-md border-primary/50 border-s-3 bg-fill-secondary py-2 ps-4 pe-9 text-muted-foreground italic',
          direction.className,
          className,
        )}
      />
    </QuoteCopyFrame>
  )
}

const LIST_LOOK = 'mt-1 mb-3 last:mb-0'

function BulletList({ node, className, ...props }: ElementProps<'ul'>) {
  const direction = directionOf(node)
  return (
    <ul
      {...props}
      dir={direction.dir}
      className={cn('orvek-md-ul list-disc ps-6', LIST_LOOK, direction.className, 'leading-relaxed', className)}
    />
  )
}

function NumberedList({ node, className, style, ...props }: ElementProps<'ol'>) {
  const direction = directionOf(node)
  const items = node?.children.filter(({ type }) => type === 'element').length ?? 0
  return (
    <ol
      {...props}
      dir={direction.dir}
      className={cn('orvek-md-ol list-decimal ps-6', LIST_LOOK, direction.className, 'leading-relaxed', className)}
      style={{ paddingInlineStart: numberIndent(props.start, items), ...style }}
    />
  )
}

/** The box stands where other items have their dot, and a list below the item under its words. */
const TASK_LOOK = 'task-list-item -ms-5 list-none [&>ol]:ms-5 [&>ul]:ms-5'

function ProseListItem({ node, id, value, children }: ElementProps<'li'>) {
  const direction = directionOf(node)
  return (
    <li
      id={id}
      value={Number.isFinite(value) ? value : undefined}
      dir={direction.dir}
      className={cn('mt-1', hasClass(node, 'task-list-item') && TASK_LOOK, direction.className)}
    >
      {children}
    </li>
  )
}

const HEADING_LOOKS = {
  h1: 'mt-6 mb-3 text-xl',
  h2: 'mt-5 mb-2 text-lg',
  h3: 'mt-4 mb-2 text-base',
  h4: 'mt-3 mb-1 text-sm',
  h5: 'mt-3 mb-1 text-sm',
  h6: 'mt-3 mb-1 text-sm',
}

const heading = (Tag: keyof typeof HEADING_LOOKS) =>
  function Heading({ node, className, ...props }: ElementProps<'h1'>) {
    const { dir } = directionOf(node)
    return (
      <Tag
        {...props}
        dir={dir}
        className={cn('font-semibold text-primary-ink text-start first:mt-0', HEADING_LOOKS[Tag], className)}
      />
    )
  }

function Division({ node, ...props }: ElementProps<'div'>) {
  const drawn = <div {...props} />
  return hasClass(node, 'orvek-callout') ? <QuoteCopyFrame>{drawn}</QuoteCopyFrame> : drawn
}

const styled = (Tag: 'dd' | 'dl' | 'dt' | 'hr' | 'tbody' | 'td' | 'th' | 'thead' | 'tr', look: string) => {
  const Styled = ({ node: _, className, ...props }: ElementNodeProps & { className?: string }) => (
    <Tag {...props} className={cn(look, className)} />
  )
  return Styled
}

export const PROSE_BLOCK_ELEMENTS: MarkdownComponents = {
  ...PROSE_INLINE_ELEMENTS,
  blockquote: Quote,
  dd: styled('dd', 'ms-4 text-sm leading-relaxed'),
  div: Division,
  dl: styled('dl', 'mb-3 last:mb-0'),
  dt: styled('dt', 'mt-2 font-semibold text-sm'),
  h1: heading('h1'),
  h2: heading('h2'),
  h3: heading('h3'),
  h4: heading('h4'),
  h5: heading('h5'),
  h6: heading('h6'),
  hr: styled('hr', 'my-3 border-border'),
  li: ProseListItem,
  ol: NumberedList,
  p: Paragraph,
  pre: CodeFence,
  table: ProseTable,
  tbody: styled('tbody', 'divide-y divide-border'),
  td: styled('td', 'px-3 py-2 align-top'),
  th: styled('th', 'px-3 py-2 text-start font-semibold text-xs'),
  thead: styled('thead', 'border-border border-b bg-fill-secondary'),
  tr: styled('tr', 'hover:bg-fill-tertiary'),
  ul: BulletList,
}
