/*
 * Lays out a card from slots that the caller fills, along with two helpers for arranging its
 * content. The head and the content box are drawn in each case, while the description, the actions
 * and the foot appear only when something was given for them. The section and grid helpers take
 * nothing from the card and rely on CSS alone for their spacing.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { TEXTURED_CLASS } from '@quendal/design-system/layers/surfaces'
import { ownValue } from '@quendal/kit/own-value'
import { Children, type ReactNode } from 'react'

/**
 * A title without a known tone falls back to `primary`, not to the entry named `default`.
 */
const TITLE_TONES = {
  primary: 'text-primary-ink',
  default: 'text-foreground',
  info: 'text-info-ink',
  success: 'text-success-ink',
  warning: 'text-warning-ink',
  danger: 'text-destructive-ink',
}

interface StructuredSectionCardProps {
  title: ReactNode
  description?: ReactNode
  headerActions?: ReactNode
  footerLeft?: ReactNode
  /**
   * Giving one foot part draws the boxes of all three, so a centre part given alone still stands
   * in the middle on wide screens.
   */
  footerCenter?: ReactNode
  footerRight?: ReactNode
  titleTone?: WordOf<typeof TITLE_TONES>
  className?: string
  children?: ReactNode
}

/**
 * From `sm` up, the three parts share the width equally and empty ones keep their place. Below
 * that, empty ones are hidden and the others may wrap, none narrower than a third.
 */
const FOOTER_PART_CLASS = 'min-w-1/3 flex-1 max-sm:empty:hidden sm:min-w-0'

/** A card with a head, actions, and a foot in three parts. */
export function StructuredSectionCard(props: StructuredSectionCardProps) {
  // They come as a list without keys.
  const actions = Children.toArray(props.headerActions)
  const { title, description, footerLeft, footerCenter, footerRight, titleTone, className } = props
  return (
    <section
      data-slot="structured-section-card"
      className={cn('overflow-hidden rounded-xl border bg-card shadow-xs', TEXTURED_CLASS, className)}
    >
      <header className="flex items-center gap-4 border-b bg-muted px-4 py-3">
        <div className="min-w-0 flex-1">
          <h3 className={cn('wrap-anywhere font-medium', ownValue(TITLE_TONES, titleTone) ?? TITLE_TONES.primary)}>
            {title}
          </h3>
          {isGiven(description) && <p className="text-body text-muted-foreground">{description}</p>}
        </div>
        {actions.length > 0 && <div className="flex shrink-0 items-center gap-2">{actions}</div>}
      </header>
      <div className="p-4">{props.children}</div>
      {[footerLeft, footerCenter, footerRight].some(isGiven) && (
        <footer className="flex flex-wrap items-center border-t px-4 py-3 text-sm">
          <div className={FOOTER_PART_CLASS}>{footerLeft}</div>
          <div className={cn(FOOTER_PART_CLASS, 'mt-2 text-center sm:mt-0')}>{footerCenter}</div>
          <div className={cn(FOOTER_PART_CLASS, 'mt-2 text-end sm:mt-0')}>{footerRight}</div>
        </footer>
      )}
    </section>
  )
}

interface CardSectionProps {
  title?: ReactNode
  className?: string
  children?: ReactNode
}

/** A part of a card under a small heading; a rule parts it from the one before. */
export function CardSection({ title, className, children }: CardSectionProps) {
  // The rule and the space above hang on not being the first child of the parent, so any element
  // placed before the first section gives that section a rule too.
  return (
    <section className={cn('not-first:mt-4 not-first:border-t not-first:pt-4', className)}>
      {isGiven(title) && <h4 className="mb-2 font-medium text-sm">{title}</h4>}
      {children}
    </section>
  )
}

/** Fields beside each other, as many as there is room for. */
export function FieldGrid({ className, children }: Pick<CardSectionProps, 'className' | 'children'>) {
  // Columns are at least 14rem wide with 1rem between them: in 46rem, three fit (3 × 14 + 2 = 44)
  // and share the rest. The inner `min` lets a column shrink with a container narrower than 14rem,
  // where it would otherwise overflow.
  return (
    <div className={cn('grid grid-cols-[repeat(auto-fit,minmax(min(14rem,100%),1fr))] gap-4', className)}>
      {children}
    </div>
  )
}
