import { flag, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { runReported, swallowEvent } from '@quendal/design-system/press'
import type { ComponentProps, MouseEvent } from 'react'
import { ChildRoot, choiceAttributes, isInert } from './surface'
import type { TileLook } from './tile'

export interface FreeTileProps extends ComponentProps<'button'>, TileLook {
  flow?: Word<'block' | 'row' | 'column'>
  inline?: boolean
  minHeight?: Word<string>
  align?: Word<'start' | 'center' | 'end'>
  justify?: Word<'start' | 'center' | 'end' | 'between'>
  inset?: Word<'none' | 'sm' | 'md' | 'lg'>
  gap?: Word<'none' | 'sm' | 'md' | 'lg'>
  textSize?: Word<'sm' | 'md'>
  /** The tone while it is chosen. */
  selectedTone?: string
  /** Whether what it opens is open. It then looks chosen. */
  expanded?: boolean
  /** The tile's end is open, and joins what stands after it. */
  openEnd?: boolean
  rounded?: Word<string> | boolean
}

/** The surface of a tile around any content. */
export function FreeTile({
  variant = 'outline',
  flow = 'block',
  inline,
  minHeight,
  align,
  justify,
  inset,
  level,
  gap,
  textSize,
  endInset,
  centered,
  selected,
  selectedStyle,
  divided,
  dashed,
  danger,
  tone,
  selectedTone,
  expanded,
  passive,
  openEnd,
  rounded,
  asChild,
  onClick,
  type = 'button',
  className,
  children,
  ...props
}: FreeTileProps) {
  const isChosen = selected || expanded
  const press = onClick && ((event: MouseEvent<HTMLButtonElement>) => void runReported(() => onClick(event)))
  const root = {
    'data-orvek-tile': '',
    'data-layout': 'free',
    'data-variant': variant,
    'data-flow': flow,
    'data-inline': flag(inline),
    'data-min-height': minHeight,
    'data-align': align,
    'data-justify': justify,
    'data-inset': inset,
    'data-level': level,
    'data-gap': gap,
    'data-text-size': textSize,
    'data-end-inset': endInset,
    'data-centered': flag(centered),
    'data-selected': flag(isChosen),
    'data-selected-style': isChosen ? selectedStyle : undefined,
    'data-passive': flag(passive),
    'data-open-end': flag(openEnd),
    'data-rounded': rounded === true ? '' : rounded || undefined,
    'data-divided': flag(divided),
    'data-dashed': flag(dashed),
    'data-danger': flag(danger),
    'data-tone': tone ?? (isChosen ? selectedTone : undefined),
    'data-selected-tone': isChosen ? selectedTone : undefined,
    'aria-expanded': expanded,
    ...choiceAttributes(props.role, selected, asChild),
    className: cn('orvek-tile', className),
    onClick: isInert(props) ? swallowEvent : press,
    ...props,
  }
  if (asChild) {
    const content = (children as { props?: { children?: ComponentProps<'button'>['children'] } } | null)?.props
    return (
      <ChildRoot {...root} child={children}>
        {content?.children}
      </ChildRoot>
    )
  }
  return (
    <button type={type} {...root}>
      {children}
    </button>
  )
}
