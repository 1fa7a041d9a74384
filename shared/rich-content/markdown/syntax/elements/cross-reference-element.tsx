import { cn } from '@quendal/design-system/cn'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { useIsTextArriving } from '../../arriving-text'
import { findAnchorTarget } from '../../prose/anchor-targets'
import { MarkdownAnchor } from '../../prose/markdown-anchor'
import { withoutParentheses } from '../cross-references'
import { headingText } from './table-of-contents'

const EQUATION = 'Equation '

/** What the page shows for the element that a reference means; nothing when that says nothing. */
function liveXrefLabel(target: Element, style: string): string | undefined {
  const label = target.getAttribute('data-xref-label')
  if (label?.startsWith(EQUATION)) {
    const number = label.slice(EQUATION.length)
    return style === 'ref' ? withoutParentheses(number) : number
  }
  if (label) return label
  return /^H[1-6]$/.test(target.tagName) ? headingText(target) || undefined : undefined
}

interface CrossReferenceProps {
  href?: string
  title?: string
  'data-xref'?: string
  'data-xref-style'?: string
  'data-xref-resolved'?: string
  children?: ReactNode
}

/** A reference to a figure, table, formula or section, which may stand in another piece of the page. */
export function CrossReferenceElement({
  href,
  title,
  'data-xref': label = '',
  'data-xref-style': style = 'at',
  'data-xref-resolved': resolved,
  children,
}: CrossReferenceProps) {
  const ref = useRef<HTMLSpanElement>(null)
  const [found, setFound] = useState<string | null>()
  const isArriving = useIsTextArriving()
  const isResolved = resolved === 'true'
  useLayoutEffect(() => {
    if (isResolved) return
    const target = findAnchorTarget(ref.current, label)
    setFound((target && liveXrefLabel(target, style)) ?? null)
  }, [isResolved, label, style])

  if (isResolved || found) {
    return (
      <MarkdownAnchor href={href} data-xref={label} data-content-chrome="">
        {isResolved ? children : found}
      </MarkdownAnchor>
    )
  }
  const isMissing = found === null && !isArriving
  return (
    <span
      ref={ref}
      title={title}
      data-xref={label}
      data-content-chrome=""
      data-xref-missing={isMissing ? '' : undefined}
      className={cn(isMissing && 'text-warning-ink')}
    >
      {children}
      {isMissing && '?'}
    </span>
  )
}
