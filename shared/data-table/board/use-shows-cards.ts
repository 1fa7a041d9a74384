import type { OpenRows } from '@quendal/data-table/model/rows/use-open-rows'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { useChosenAtOpening } from '@quendal/design-system/layers/use-chosen-at-opening'
import { useMediaQuery } from '@quendal/kit/media-query'
import { type SyntheticEvent, useState } from 'react'

const CARDS_BELOW = { sm: 640, md: 768, lg: 1024, xl: 1280 }

function useWantsCards<Row>({ mobileCards, mobileCardsBreakpoint = 'sm' }: OrvekDataTableProps<Row>): boolean {
  const width =
    mobileCardsBreakpoint in CARDS_BELOW ? CARDS_BELOW[mobileCardsBreakpoint as keyof typeof CARDS_BELOW] : 0
  const isNarrow = useMediaQuery(`(max-width: ${width - 1}px)`)
  if (!mobileCards || mobileCardsBreakpoint === 'never') return false
  return mobileCardsBreakpoint === 'always' || isNarrow
}

/**
 * Whether the rows are cards. A change of form draws anew what stands below an opened row, so once somebody has written
 * there the form stays until that row is closed.
 */
export function useShowsCards<Row>(settings: OrvekDataTableProps<Row>, { expanded }: Pick<OpenRows, 'expanded'>) {
  const now = useWantsCards(settings)
  const [written, setWritten] = useState<string>()
  const holds = written !== undefined && expanded.has(written)
  if (written !== undefined && !holds) setWritten(undefined)
  const chosen = useChosenAtOpening(holds, now)
  return {
    showsCards: holds ? chosen : now,
    noteWritten({ target }: SyntheticEvent) {
      const below = target instanceof Element && target.closest<HTMLElement>('[data-orvek-table-expanded-detail]')
      if (below) setWritten(below.dataset.orvekTableExpandedDetail)
    },
  }
}
