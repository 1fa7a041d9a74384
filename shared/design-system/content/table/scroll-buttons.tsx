import { TapTargetBackButton, TapTargetNextButton } from '@quendal/tap-target'

interface TableScrollButtonsProps {
  canScrollLeft: boolean
  canScrollRight: boolean
  scroll(direction: -1 | 1): void
}

/** They scroll a wide table for whoever has only a mouse without a wheel, or a finger on a small screen. */
export function TableScrollButtons({ canScrollLeft, canScrollRight, scroll }: TableScrollButtonsProps) {
  return (
    <>
      <TapTargetBackButton
        variant="transparent"
        ariaLabel="Scroll table left"
        disabled={!canScrollLeft}
        onClick={() => scroll(-1)}
      />
      <TapTargetNextButton
        variant="transparent"
        ariaLabel="Scroll table right"
        disabled={!canScrollRight}
        onClick={() => scroll(1)}
      />
    </>
  )
}
