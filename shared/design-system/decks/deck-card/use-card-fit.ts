import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { type RefObject, useLayoutEffect } from 'react'
import { fitFacePictures, fitTitle, largestTitle, layOutCard, textPx, watchDeckLayout } from './fitting'

interface CardFit {
  readonly item: DeckItem
  readonly titleSize?: 'page' | 'fit'
  /** Its picture has the stage, and the words have what is left. */
  readonly isStaged: boolean
  /** The host draws the face. */
  readonly hasFace: boolean
  /** Whatever else changes the card's height. */
  readonly changes: readonly unknown[]
}

/** Fits the card into its layer: its title where that may grow, else its parts. */
export function useCardFit(
  layer: RefObject<HTMLElement | null>,
  card: RefObject<HTMLElement | null>,
  { item, titleSize, isStaged, hasFace, changes }: CardFit,
): void {
  useLayoutEffect(() => {
    const [outer, inner] = [layer.current, card.current]
    const hero = inner?.querySelector<HTMLElement>('.orvek-sd-hero')
    if (!outer || !inner) return
    return watchDeckLayout(
      outer,
      () => {
        if (titleSize === 'fit' && hero && !isStaged && !hasFace) {
          const largest = Math.min(
            largestTitle(outer),
            item.titleMax ? textPx(item.titleMax) : Number.POSITIVE_INFINITY,
          )
          fitTitle(outer, inner, hero, Math.min(textPx(20), largest), largest)
        } else {
          if (hasFace) fitFacePictures(outer, inner)
          layOutCard(outer, inner)
        }
      },
      inner,
      hero ?? null,
    )
  }, [layer, card, item, titleSize, isStaged, hasFace, ...changes])
}
