import { pageCount, pageNumbers } from '@quendal/data-table/rules/paging/pages'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { ChevronLeftGlyph, ChevronRightGlyph, createGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import type { TableActionProps } from './table-action'
import { TableAction } from './table-action'

const FirstPageGlyph = /* @__PURE__ */ createGlyph('chevron-first', [
  ['path', { d: 'm17 18-6-6 6-6' }],
  ['path', { d: 'M7 6v12' }],
])
const LastPageGlyph = /* @__PURE__ */ createGlyph('chevron-last', [
  ['path', { d: 'm7 18 6-6-6-6' }],
  ['path', { d: 'M17 6v12' }],
])

/** Right to left, the pages run the other way. */
const ARROW_CLASS = 'size-4 rtl:-scale-x-100'
const WIDE_ONLY_CLASS = 'hidden @2xl:inline-flex'

interface PageButtonsProps {
  /** Of rows. */
  total: number
  pageSize: number
  page: number
  /** Of a source that doesn't know its total. */
  unknownTotal?: { readonly hasNextPage: boolean }
  isFetching: boolean
  /** How many pages are offered by their numbers. */
  mostNumbers: number
  /** Keeps the room of all numbers, also while there are fewer. */
  keepsRoom: boolean
  compact?: boolean
  onPageChange(page: number): void
}

/** Turns the pages of a table. */
export function PageButtons(props: PageButtonsProps) {
  const { total, pageSize, page, unknownTotal, isFetching, mostNumbers, keepsRoom, compact, onPageChange } = props
  const { ToolbarAction } = useOrvekDataTableHost()
  const count = pageCount(total, pageSize)
  const current = unknownTotal ? page : Math.min(page, count)
  const numbers = unknownTotal ? [current] : pageNumbers(current, count, mostNumbers)
  const isFirst = current <= 1
  const isLast = unknownTotal ? !unknownTotal.hasNextPage : current >= count
  const hintOr = (hint: string) => (isFetching ? 'Loading source page' : hint)

  const action = (name: string, target: number, props: Partial<TableActionProps>) => (
    <TableAction
      key={name}
      HostAction={ToolbarAction}
      ariaLabel={name}
      compact={compact}
      onClick={() => onPageChange(target)}
      {...props}
    />
  )
  const back = { disabled: isFetching || isFirst, disabledHint: hintOr('Already on the first page') }
  const forth = { disabled: isFetching || isLast, disabledHint: hintOr('Already on the last page') }
  return (
    // No landmark: a page may hold many tables.
    // biome-ignore lint/a11y/useSemanticElements: a fieldset groups the fields of a form.
    <div role="group" aria-label="Pages" className="flex items-center gap-0.5">
      {action('First page', 1, {
        ...back,
        visibilityClassName: WIDE_ONLY_CLASS,
        children: <FirstPageGlyph className={ARROW_CLASS} />,
      })}
      {action('Previous page', current - 1, { ...back, children: <ChevronLeftGlyph className={ARROW_CLASS} /> })}
      {numbers.map((number) => {
        const isCurrent = number === current
        return action(`Page ${number}`, number, {
          active: isCurrent,
          disabled: isFetching || unknownTotal !== undefined || total === 0,
          disabledHint: hintOr(`Already on page ${number}`),
          visibilityClassName: WIDE_ONLY_CLASS,
          // A press on the page that is shown would only ask for it again.
          onClick: () => !isCurrent && onPageChange(number),
          children: formatCount(number),
        })
      })}
      {keepsRoom &&
        Array.from({ length: Math.max(0, mostNumbers - numbers.length) }, (_, place) => (
          <span
            // biome-ignore lint/suspicious/noArrayIndexKey: empty places are all alike.
            key={place}
            aria-hidden
            data-orvek-pager-reserve=""
            className="hidden w-(--orvek-control-size) @2xl:inline-flex"
          />
        ))}
      {action('Next page', current + 1, { ...forth, children: <ChevronRightGlyph className={ARROW_CLASS} /> })}
      {action('Last page', count, {
        ...forth,
        ...(unknownTotal && { disabled: true, disabledHint: 'Last page is unknown' }),
        visibilityClassName: WIDE_ONLY_CLASS,
        children: <LastPageGlyph className={ARROW_CLASS} />,
      })}
    </div>
  )
}
