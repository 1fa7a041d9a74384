// What the page invitation and the empty cards share.

import type { DataAttributes } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button, type ButtonProps, ControlRow } from '@quendal/design-system/control-button'
import { drawIcon, type IconSource } from '@quendal/design-system/draw-icon'
import { InfoHint } from '@quendal/design-system/hints/info-hint'
import type { ReactNode } from 'react'

/** The most points, doors or chips that are shown. */
export const MOST_SHOWN = 3

export interface CardBasics {
  title: string
  description?: ReactNode
  /** More about the title, behind a small button. */
  hint?: string
  /** Stands in the place of the button that `buttonText` makes. */
  action?: ReactNode
  /**
   * Needed for the built button: with `onButtonClick` alone no button appears.
   */
  buttonText?: string
  onButtonClick?: () => unknown
  secondaryButton?: ReactNode
  className?: string
}

/**
 * The thin stroke of 1.5 is the same at every size that the cards ask for.
 */
export const cardIcon = (icon: IconSource, className: string): ReactNode =>
  drawIcon(icon, { className, strokeWidth: 1.5 })

/**
 * A given `action` wins over the text. With neither, the empty `action` is returned as it is, and
 * `CardActions` deals with that. The handler is wrapped so that it does not receive the click
 * event, and without a handler no `onClick` is set.
 */
export function mainAction({ action, buttonText, onButtonClick }: CardBasics, look: ButtonProps): ReactNode {
  if (isGiven(action) || !buttonText) return action
  return (
    <Button {...look} onClick={onButtonClick && (() => onButtonClick())}>
      {buttonText}
    </Button>
  )
}

/**
 * The caller picks the heading level to suit its place in the page. The title also names the hint
 * button: `Projects` gives `About Projects`.
 */
export function CardHeading({
  as: Heading,
  title,
  hint,
  className,
}: Pick<CardBasics, 'title' | 'hint' | 'className'> & { as: 'h2' | 'h3' }) {
  return (
    <div className="flex max-w-full items-center gap-1.5">
      <Heading className={cn('min-w-0 text-balance', className)}>{title}</Heading>
      {hint && <InfoHint text={hint} label={`About ${title}`} />}
    </div>
  )
}

export function CardActions({
  main,
  secondary,
  className,
  ...props
}: DataAttributes & { main: ReactNode; secondary: ReactNode; className?: string }) {
  // Without this an empty row would still take up the margin that callers pass in `className`.
  if (!isGiven(main) && !isGiven(secondary)) return null
  return (
    <ControlRow className={cn('gap-2', className)} {...props}>
      {main}
      {secondary}
    </ControlRow>
  )
}
