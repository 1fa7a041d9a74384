/*
 * Turns a popover panel's choice of look into `data-` marks and one list of classes. The tables
 * hold the words that a caller may use; `withPopoverLook` takes those words out of the props,
 * settles them against the tables and answers props to spread on the panel. Sizing, width, padding
 * and surface have a fallback for a missing or unknown word, while the other table words then add
 * no class.
 */
import { flag, knownWord, type Word, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { MOTION_POPPER } from '@quendal/design-system/layers/motion'
import { FLOATING_PANEL_CLASS, TEXTURED_CLASS } from '@quendal/design-system/layers/surfaces'
import {
  MENU_GROUP_HEADING_CLASS,
  PICKER_LIST_HOST_CLASS,
  PICKER_PANEL_WIDTH_CLASS,
  SOLID_POPOVER_SURFACE_CLASS,
} from '@quendal/design-system/menu-geometry'
import { ownValue } from '@quendal/kit/own-value'
import type { CSSProperties } from 'react'

/**
 * The names are not in order of size: in Tailwind's default scale `xl` is 26rem, narrower than
 * `editor` with 27.5rem.
 */
export const POPOVER_WIDTH_CLASS = {
  xs: 'w-48',
  sm: 'w-60',
  md: 'w-72',
  lg: 'w-80',
  panel: 'w-85',
  editor: 'w-110',
  xl: 'w-104',
  '2xl': 'w-136',
} as const

export const POPOVER_PADDING_CLASS = {
  none: 'p-0',
  xs: 'p-1',
  snug: 'p-1.5',
  sm: 'p-2',
  md: 'p-3',
  default: 'p-4',
} as const

export const POPOVER_STACK_CLASS = { xs: 'space-y-1', sm: 'space-y-2', md: 'space-y-3' } as const

/**
 * With "content" and 16px to the rem, an anchor of 100px gives a panel of at least 320px, and one
 * of 400px gives 400px. A CSS minimum beats a maximum, so an anchor of 600px makes it 600px wide
 * despite the 28rem, if the window has the room.
 */
const SIZINGS = {
  fixed: 'max-w-[calc(100vw-2rem)]',
  fit: 'w-max max-w-[calc(100vw-2rem)]',
  content:
    'w-max min-w-[min(max(var(--radix-popper-anchor-width,0px),20rem),100vw-2rem)] max-w-[min(28rem,100vw-2rem)]',
  picker: '',
  /** The panel hosts a layout of its own. */
  host: '',
}

const TEXT_SIZES = { xs: 'text-xs', sm: 'text-sm' }
const MAX_HEIGHTS = { md: 'max-h-72', lg: 'max-h-96', xl: 'max-h-[min(37.5rem,var(--radix-popper-available-height))]' }

// The default is only just translucent: where the engine draws no blur, more would show the text behind it.
const SURFACES = {
  default: 'bg-popover/98 backdrop-blur-lg',
  solid: SOLID_POPOVER_SURFACE_CLASS,
  glass: 'orvek-glass border-(--orvek-glass-border-color) bg-(--orvek-glass-bg)',
}

/**
 * The room beside the anchor limits the height, but not below a floor: in a window 600px high that
 * is min(320px, 300px - 48px) = 252px.
 */
const SCROLLING_CLASS =
  'wrap-break-word max-h-[max(var(--radix-popper-available-height),min(20rem,50dvh-3rem))] overflow-y-auto overscroll-contain'

export interface PopoverLook {
  sizing?: WordOf<typeof SIZINGS>
  /** With the sizing "fixed". */
  width?: WordOf<typeof POPOVER_WIDTH_CLASS>
  padding?: WordOf<typeof POPOVER_PADDING_CLASS>
  stack?: WordOf<typeof POPOVER_STACK_CLASS>
  textSize?: WordOf<typeof TEXT_SIZES>
  maxHeight?: WordOf<typeof MAX_HEIGHTS>
  height?: Word<'editor'>
  /** In pixels: the panel is exactly so tall. */
  boxHeight?: number
  surface?: WordOf<typeof SURFACES>
  textured?: boolean
  animated?: boolean
  className?: string
  style?: CSSProperties
}

/** The mark and the property of a panel with a fixed height. */
export const menuBoxProps = (boxHeight: number | undefined, style?: CSSProperties) => ({
  'data-menu-box': flag(boxHeight !== undefined),
  style: boxHeight === undefined ? style : ({ '--menu-box-height': `${boxHeight}px`, ...style } as CSSProperties),
})

/** Turns the look's words among the props into marks and classes; the other props pass. */
export function withPopoverLook<Props extends PopoverLook>(props: Props) {
  const { sizing: givenSizing, width: givenWidth, padding: givenPadding, stack: givenStack, ...others } = props
  // A new word in `PopoverLook` has to be taken out here or above, or it passes on with `rest`.
  const {
    textSize,
    maxHeight,
    height,
    boxHeight,
    surface,
    textured,
    animated = true,
    className,
    style,
    ...rest
  } = others
  const sizing = knownWord(SIZINGS, givenSizing) ?? 'fixed'
  // A `width` given with another sizing leaves neither mark nor class.
  const width = sizing === 'fixed' ? (knownWord(POPOVER_WIDTH_CLASS, givenWidth) ?? 'md') : undefined
  // A host gets no padding class even when one is given, whereas the word "none" sets `p-0`.
  const padding = sizing === 'host' ? undefined : (knownWord(POPOVER_PADDING_CLASS, givenPadding) ?? 'default')
  const stack = knownWord(POPOVER_STACK_CLASS, givenStack)
  // `rest` comes last, so a mark that the caller passes itself replaces the one made here.
  return {
    'data-surface': surface === 'solid' ? 'solid' : undefined,
    'data-width': width,
    'data-menu-width': sizing === 'picker' ? 'picker' : undefined,
    'data-padding': padding,
    'data-stack': stack,
    ...menuBoxProps(boxHeight, style),
    className: cn(
      'z-[10000] rounded-xl',
      FLOATING_PANEL_CLASS,
      sizing !== 'host' && SCROLLING_CLASS,
      SIZINGS[sizing],
      [
        ownValue(POPOVER_WIDTH_CLASS, width),
        ownValue(POPOVER_PADDING_CLASS, padding),
        ownValue(POPOVER_STACK_CLASS, stack),
      ],
      [
        ownValue(TEXT_SIZES, textSize),
        ownValue(MAX_HEIGHTS, maxHeight),
        ownValue(SURFACES, surface) ?? SURFACES.default,
      ],
      height === 'editor' && 'h-[min(32.5rem,70dvh)]',
      boxHeight !== undefined && 'h-(--menu-box-height)',
      textured && TEXTURED_CLASS,
      animated && MOTION_POPPER,
      className,
      sizing === 'picker' && ['rounded-[0.625rem]', PICKER_PANEL_WIDTH_CLASS.popover],
      PICKER_LIST_HOST_CLASS,
      MENU_GROUP_HEADING_CLASS,
    ),
    ...rest,
  }
}
