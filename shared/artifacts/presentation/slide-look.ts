import { sharedContext } from '@quendal/kit/shared-context'
import { type CSSProperties, use } from 'react'
import { type DeckPalette, type DeckTheme, deckPalette } from './deck-theme'

// biome-ignore format: a table reads better in rows
/** In pixels: in its usual place, and full screen. */
const TYPE_SIZES = {
  titleHeading: [36, 60], titleSubtitle: [18, 24], sectionHeading: [36, 60], groundLine: [16, 20],
  heading: [24, 36], description: [14, 18], quoteMark: [48, 72], quotation: [20, 30], quoteCaption: [14, 18],
  figure: [30, 48], figureLabel: [12, 16], columnHeading: [16, 20], bullet: [14, 18], groundHeading: [30, 48],
  label: [11, 11], credit: [10, 10],
} as const

export type TypeSize = keyof typeof TYPE_SIZES

/** The height from which on the texts have their whole size. In a lower box they shrink with it, and still fit. */
const WHOLE_SIZE_HEIGHTS = [504, 648] as const

interface SlideLook extends DeckPalette {
  /** Headings in two colours, bullets on cards and a disc in the corner. */
  readonly isFancy: boolean
  /** Two faint washes of colour besides. */
  readonly isDeluxe: boolean
  size(text: TypeSize): CSSProperties
  /**
   * Set on the element around the slide: all lengths inside then follow the size of the slide's box. They grow with the
   * text size of the page while they still fit.
   */
  readonly measures: CSSProperties
}

export function slideLook(theme: DeckTheme, variant: unknown, isFullScreen: boolean): SlideLook {
  const step = isFullScreen ? 1 : 0
  return {
    ...deckPalette(theme),
    isFancy: variant !== 'generic',
    isDeluxe: variant === 'deluxe',
    size: (text) => ({ fontSize: `calc(${TYPE_SIZES[text][step]} * var(--slide-px))` }),
    measures: {
      containerType: 'size',
      '--slide-px': `min(0.0625rem, 100cqh / ${WHOLE_SIZE_HEIGHTS[step]})`,
      '--spacing': 'calc(4 * var(--slide-px))',
    } as CSSProperties,
  }
}

const LookContext = sharedContext('@quendal/artifacts/slide-look', slideLook({}, undefined, false))

export const SlideLookProvider = LookContext.Provider
export const useSlideLook = (): SlideLook => use(LookContext)

export const gradient = (angle: number, ...colors: readonly string[]): string =>
  `linear-gradient(${angle}deg, ${colors.join(', ')})`
