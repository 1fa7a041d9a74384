import { Button } from '@quendal/design-system/control-button'
import { menuLookItemClass } from '@quendal/design-system/menu-look/classes'
import { MenuLookRowText } from '@quendal/design-system/menu-look/row-text'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { useActionClick } from '@quendal/design-system/press'
import { formatCount } from '@quendal/kit/format'
import { useRef } from 'react'
import type { PickerRowsContext } from './picker-rows'

/** Searches and pages on the server. */
export interface MoreOrganizations {
  onQueryChange(query: string): void
  hasMore: boolean
  loadingMore: boolean
  total?: number
  onLoadMore(): unknown
}

interface LoadMoreRowProps extends Pick<PickerRowsContext, 'look'> {
  more: MoreOrganizations
  /** How many organizations there are so far. */
  shown: number
}

export function LoadMoreRow({ look, more: { loadingMore, total, onLoadMore }, shown }: LoadMoreRowProps) {
  const row = useRef<HTMLDivElement>(null)
  // There is no other such row, so the first organization takes the keyboard.
  useNextFocus(row, '[data-slot="organization-picker-more"]')
  const load = loadingMore ? undefined : () => onLoadMore()
  const { onClick } = useActionClick(look === 'menu' ? load : undefined)
  const label = loadingMore
    ? 'Loading more…'
    : total === undefined
      ? 'Show more'
      : `Show more (${formatCount(shown)} of ${formatCount(total)})`
  // Not `disabled`, which would drop the keyboard at each press.
  const state = { 'data-slot': 'organization-picker-more', 'aria-disabled': loadingMore || undefined }
  return (
    <div ref={row}>
      {look === 'menu' ? (
        <button type="button" {...state} className={menuLookItemClass({ dimmed: loadingMore })} onClick={onClick}>
          <MenuLookRowText label={label} />
        </button>
      ) : (
        <Button {...state} variant="quiet" placement="row" onClick={load}>
          {label}
        </Button>
      )}
    </div>
  )
}
