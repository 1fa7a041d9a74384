/*
 * Draws a single button from optional slots and reports through aria-expanded whether its content
 * is open. It keeps no state: open comes from the caller, and the click handler arrives with the
 * remaining button props.
 */
import { flag, type Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import type { ComponentProps, ReactNode } from 'react'

/**
 * The button's own title is a string for the tooltip, so it is taken out to let title be any node
 * here.
 */
export interface DisclosureHeaderProps extends Omit<ComponentProps<'button'>, 'title'> {
  open: boolean
  variant?: Word<'row' | 'section'>
  /** For a row alone. */
  size?: Word<'sm' | 'md' | 'lg'>
  align?: Word<'end'>
  /** Any other word draws none. */
  chevron?: Word<'start' | 'end' | 'none'>
  icon?: ReactNode
  glyphTone?: string
  title: ReactNode
  line?: ReactNode
  meta?: ReactNode
  end?: ReactNode
}

/** The button that opens and closes what stands under it. */
export function DisclosureHeader({
  open,
  variant = 'row',
  size,
  align,
  chevron = 'start',
  icon,
  glyphTone,
  title,
  line,
  meta,
  end,
  type = 'button',
  className,
  ...props
}: DisclosureHeaderProps) {
  // Built once and placed at one end or the other below. With "none" neither place takes it.
  const mark = (
    <span className="orvek-disclosure-chevron" data-end={flag(chevron === 'end')} aria-hidden>
      <ChevronRightGlyph />
    </span>
  )
  const titleText = <span className="orvek-disclosure-title">{title}</span>
  // The remaining props come last, so a caller's own aria-expanded or data attribute would replace
  // the one set here. The type defaults to "button" to keep a header inside a form from submitting
  // it.
  return (
    <button
      type={type}
      aria-expanded={open}
      data-orvek-disclosure=""
      data-open={flag(open)}
      data-variant={variant}
      data-size={variant === 'row' ? size : undefined}
      data-align={align === 'end' ? align : undefined}
      data-chevron={chevron}
      className={cn('orvek-disclosure', className)}
      {...props}
    >
      {chevron === 'start' && mark}
      {isGiven(icon) && (
        <span className="orvek-disclosure-icon" data-glyph-tone={glyphTone} data-tone={glyphTone}>
          {icon}
        </span>
      )}
      {isGiven(line) ? (
        <span className="orvek-disclosure-text">
          {titleText}
          <span className="orvek-disclosure-line">{line}</span>
        </span>
      ) : (
        titleText
      )}
      {isGiven(meta) && <span className="orvek-disclosure-meta">{meta}</span>}
      {isGiven(end) && <span className="orvek-disclosure-end">{end}</span>}
      {chevron === 'end' && mark}
    </button>
  )
}
