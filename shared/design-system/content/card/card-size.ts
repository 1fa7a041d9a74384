/*
 * Keeps the frame and padding classes of each card size together and shares the current size
 * through a context, so parts below a provider can read it without a prop. Where no look is found
 * for a size, `md` is used.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { ownValue } from '@quendal/kit/own-value'
import { sharedContext } from '@quendal/kit/shared-context'
import { useContext } from 'react'

const FRAME = 'border bg-card text-card-foreground'

const SIZES = {
  sm: { frame: `rounded-xl ${FRAME} shadow-sm`, padding: 'p-2' },
  md: { frame: `rounded-lg ${FRAME} shadow-xs`, padding: 'p-4' },
  lg: { frame: `rounded-lg ${FRAME} shadow-xs`, padding: 'p-6' },
}

export type CardSize = WordOf<typeof SIZES>

export const cardSizeLook = (size: CardSize) => ownValue(SIZES, size) ?? SIZES.md

export const CardSizeContext = sharedContext<CardSize>('@quendal/design-system/card-size', 'md')

export const useCardSize = (): CardSize => useContext(CardSizeContext)
