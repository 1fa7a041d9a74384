import { flag, type Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ActionPhaseGlyph, type PressAction, swallowEvent, useActionClick } from '@quendal/design-system/press'
import { type ComponentProps, type ReactNode, useEffect } from 'react'
import { useChevronRule } from './chevron-rule'
import { OVERFLOW_TITLE_ATTR, watchOverflowTitles } from './overflow-title'
import { ChildRoot, choiceAttributes, isInert } from './surface'

/** The looks that `Tile` and `FreeTile` share. */
export interface TileLook {
  /** "quiet" has no surface until it is pointed at. */
  variant?: Word<'outline' | 'quiet'>
  selected?: boolean
  selectedStyle?: Word<'fill' | 'primary'>
  tone?: string
  level?: Word<string> | number
  endInset?: Word<string>
  centered?: boolean
  divided?: boolean
  dashed?: boolean
  danger?: boolean
  /** Only shows something; it can't be pressed. */
  passive?: boolean
  /** Lends the look to the one child. */
  asChild?: boolean
}

export interface TileProps extends Omit<ComponentProps<'button'>, 'title' | 'onClick'>, TileLook {
  /** "stack" has its icon above the text. "adaptive" is a row in a narrow window, and stacked in a wide one. */
  layout?: Word<'row' | 'stack' | 'adaptive'>
  title: ReactNode
  line?: ReactNode
  icon?: ReactNode
  iconTone?: string
  /** A mark before the icon, for the eye alone. */
  lead?: ReactNode
  /** Stands before everything else. */
  preview?: ReactNode
  end?: ReactNode
  /** Without it, texts that are cut become the tip. */
  tooltip?: string
  /** True lets the title wrap; 2 ends it after two lines. */
  wrapTitle?: boolean | number
  titleWeight?: Word<'normal' | 'medium' | 'semibold'>
  hoverStyle?: Word<string>
  ink?: Word<string>
  glyphTone?: string
  fit?: boolean
  hug?: boolean
  fillHeight?: boolean
  oneLine?: boolean
  dimmed?: boolean
  hero?: boolean
  dense?: boolean
  menuRow?: boolean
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
  lead,
  preview,
  end,
  selected,
  selectedStyle,
  tooltip,
  wrapTitle,
  titleWeight,
  level,
  endInset,
  hoverStyle,
  ink,
  glyphTone,
  tone,
  fit,
  hug,
  fillHeight,
  oneLine,
  dashed,
  divided,
  centered,
  danger,
  dimmed,
  hero,
  dense,
  menuRow,
  passive,
  asChild,
  onClick: action,
  type = 'button',
  className,
  children,
  ...props
}: TileProps) {
  const { phase, onClick } = useActionClick(action)
  const drawnEnd = useChevronRule(title, end, asChild ? children : undefined)
  useEffect(watchOverflowTitles, [])

  const shownIconTone = (iconTone === 'neutral' ? undefined : iconTone) ?? glyphTone
  const phaseGlyph = phase && <ActionPhaseGlyph phase={phase} />
  const root = {
    'data-orvek-tile': '',
    'data-layout': layout,
    'data-variant': variant,
    'data-has-preview': flag(isGiven(preview)),
    'data-selected': flag(selected),
    'data-selected-style': selected ? selectedStyle : undefined,
    'data-wrap-title': wrapTitle === 2 ? '2' : flag(wrapTitle),
    'data-title-weight': titleWeight,
    'data-level': level,
    'data-end-inset': endInset,
    'data-hover-style': hoverStyle,
    'data-ink': ink,
    'data-glyph-tone': glyphTone,
    'data-tone': tone,
    'data-fit': flag(fit),
    'data-hug': flag(hug),
    'data-fill-height': flag(fillHeight),
    'data-one-line': flag(oneLine),
    'data-dashed': flag(dashed),
    'data-divided': flag(divided),
    'data-centered': flag(centered),
    'data-danger': flag(danger),
    'data-dimmed': flag(dimmed),
    'data-hero': flag(hero),
    'data-dense': flag(dense),
    'data-menu-row': flag(menuRow),
    'data-passive': flag(passive),
    title: tooltip,
    [OVERFLOW_TITLE_ATTR]: flag(tooltip === undefined),
    className: cn('orvek-tile', className),
    'data-action': phase,
    'aria-busy': phase === 'busy' || undefined,
    ...choiceAttributes(props.role, selected, asChild),
    ...(!passive && { onClick: isInert(props) ? swallowEvent : onClick }),
    ...props,
  }
  const content = (
    <>
      {isGiven(preview) && <span className="orvek-tile-preview">{preview}</span>}
      {isGiven(lead) && (
        <span className="orvek-tile-lead" aria-hidden>
          {lead}
        </span>
      )}
      {isGiven(icon) && (
        <span className="orvek-tile-icon" data-tone={shownIconTone} aria-hidden>
          {icon}
          {phaseGlyph}
        </span>
      )}
      <span className="orvek-tile-text">
        <span className="orvek-tile-title">{title}</span>
        {isGiven(line) && <span className="orvek-tile-line">{line}</span>}
      </span>
      {isGiven(drawnEnd) && <span className="orvek-tile-end">{drawnEnd}</span>}
      {!isGiven(icon) && phase && (
        <span className="orvek-tile-phase" aria-hidden>
          {phaseGlyph}
        </span>
      )}
    </>
  )

  if (asChild) {
    return (
      <ChildRoot {...root} child={children}>
        {content}
      </ChildRoot>
    )
  }
  if (passive) return <div {...(root as ComponentProps<'div'>)}>{content}</div>
  return (
    <button type={type} {...root}>
      {content}
    </button>
  )
}
