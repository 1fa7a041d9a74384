import { flag, isAriaTrue, type Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ActionPhaseGlyph, type PressAction, swallowEvent, useActionClick } from '@quendal/design-system/press'
import type { ComponentProps, ReactNode } from 'react'

export interface TileProps extends Omit<ComponentProps<'button'>, 'title' | 'onClick' | 'children'> {
  /** "stack" has its icon above the text. "adaptive" is a row in a narrow window, and stacked in a wide one. */
  layout?: Word<'row' | 'stack' | 'adaptive'>
  variant?: Word<'outline'>
  title: ReactNode
  line?: ReactNode
  icon?: ReactNode
  iconTone?: string
  tone?: string
  hero?: boolean
  tooltip?: string
  onClick?: PressAction<HTMLButtonElement>
}

/** A pressable row or card: an icon, a title and a second line. */
export function Tile({
  layout = 'row',
  variant = 'outline',
  title,
  line,
  icon,
  iconTone,
  tone,
  hero,
  tooltip,
  onClick: action,
  type = 'button',
  className,
  ...props
}: TileProps) {
  const { phase, onClick } = useActionClick(action)
  const phaseGlyph = phase && <ActionPhaseGlyph phase={phase} />
  return (
    <button
      type={type}
      data-orvek-tile=""
      data-layout={layout}
      data-variant={variant}
      data-tone={tone}
      data-hero={flag(hero)}
      title={tooltip}
      className={cn('orvek-tile', className)}
      data-action={phase}
      aria-busy={phase === 'busy' || undefined}
      onClick={isAriaTrue(props['aria-disabled']) ? swallowEvent : onClick}
      {...props}
    >
      {isGiven(icon) && (
        <span className="orvek-tile-icon" data-tone={iconTone === 'neutral' ? undefined : iconTone} aria-hidden>
          {icon}
          {phaseGlyph}
        </span>
      )}
      <span className="orvek-tile-text">
        <span className="orvek-tile-title">{title}</span>
        {isGiven(line) && <span className="orvek-tile-line">{line}</span>}
      </span>
      {!isGiven(icon) && phase && (
        <span className="orvek-tile-phase" aria-hidden>
          {phaseGlyph}
        </span>
      )}
    </button>
  )
}
