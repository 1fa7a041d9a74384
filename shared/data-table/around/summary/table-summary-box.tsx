/*
 * Draws a row of cards, one for each metric, with a figure, an optional hint and an optional
 * filter or link. TableSummaryBox first turns all metrics into card values through
 * summaryCardValue, in one memo, and then hands each SummaryCard its value with the press and
 * retry that apply to it. The box holds no filters itself: a press builds a new set from
 * columnFilters and gives it to onColumnFiltersChange, and the card lights up once the caller
 * passes that set back. FigureText is the last step, from card value to text.
 */
import type {
  SummaryContext,
  SummaryMetric,
  SummarySettings,
} from '@quendal/data-table/model/settings/summary-settings'
import type { ColumnFilters } from '@quendal/data-table/rules/filters/column-filter'
import { columnFilterKey } from '@quendal/data-table/rules/search/filter-key'
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { HostLink } from '@quendal/design-system/links'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { useHidesSomething } from '@quendal/design-system/use-hides-something'
import { RotateCcwGlyph } from '@quendal/icons/glyphs'
import { errorSentenceOf } from '@quendal/kit/error-sentences'
import { formatCount } from '@quendal/kit/format'
import { NO_VALUE } from '@quendal/kit/no-value'
import { ownValue } from '@quendal/kit/own-value'
import { type CSSProperties, useMemo, useRef } from 'react'
import { createPortal } from 'react-dom'
import { type CardRows, type CardValue, summaryCardValue } from './card-value'

/**
 * What CardRows asks for may be left out here, except context, which has to be named even when it
 * is undefined.
 */
interface TableSummaryBoxProps<Row> extends Partial<CardRows<Row>> {
  summary: SummarySettings<Row>
  context: SummaryContext<Row> | undefined
  caption?: string
  columnFilters?: ColumnFilters
  onColumnFiltersChange?(filters: ColumnFilters): void
}

/**
 * The caller's caption wins, then the source's state, then the rows' state. Without a context it
 * reads 'All rows'.
 */
function captionOf<Row>({ caption, summary: { source }, context }: TableSummaryBoxProps<Row>): string {
  if (caption) return caption
  if (source) return source.isFiltered ? 'Filtered source totals' : 'Source totals'
  return context?.isFiltered ? 'Filtered rows' : 'All rows'
}

/**
 * Compares keys and not objects, so a filter that was built anew with the same content still marks
 * its card as active.
 */
const isActive = <Row,>({ filter }: SummaryMetric<Row>, filters: ColumnFilters) =>
  filter !== undefined && columnFilterKey(ownValue(filters, filter.columnId)) === columnFilterKey(filter.value)

/**
 * One shared list, because a fresh [] on each draw would change the memo's inputs and have the
 * values worked out again.
 */
const NO_METRICS: readonly never[] = []

/** A row of figures about the table's rows. Some stand for a filter, which a press switches. */
export function TableSummaryBox<Row>(props: TableSummaryBoxProps<Row>) {
  const { summary, context, columnFilters = {}, onColumnFiltersChange, rowsForFilter } = props
  // A caller that says nothing about reading is taken to have its rows at hand.
  const { canReadRows = true, failed = false } = props
  const { metrics = NO_METRICS, source, variant = 'compact', hints } = summary
  // Over many rows a figure takes its time, and most draws change none.
  const values = useMemo(
    () => metrics.map((metric) => summaryCardValue(metric, source, { context, rowsForFilter, canReadRows, failed })),
    [metrics, source, context, rowsForFilter, canReadRows, failed],
  )
  const box = useRef<HTMLElement>(null)
  const hidesSomething = useHidesSomething(box)
  // Stands after the hooks, which have to run in the same order on each draw. A portalInto key
  // that is there but empty means that the place to draw into does not exist yet, so nothing is
  // drawn; without the key the box is drawn where it stands.
  if (metrics.length === 0 || ('portalInto' in summary && !summary.portalInto)) return null

  const caption = captionOf(props)
  // Such a metric counts the rows its filter would leave and not the rows in the caption, so the
  // region's name says both, as in 'All rows and filter matches'. Under a source the figures are
  // not counted from rows here.
  const filtersRows = !source && metrics.some((metric) => metric.filter && !metric.source)
  // A large box is a grid whose cards are at least 8.5rem to 10rem wide: five cards in 40rem would
  // get (40 - 3) / 5 = 7.4rem, which is raised to 8.5rem, so four fit and the fifth wraps. A
  // compact box scrolls sideways, and on a phone takes its columns from PHONE_COLUMNS, where any
  // count above 4 reads the entry for 4.
  const isLarge = variant === 'large'
  const drawn = (
    <div data-orvek-table-summary-box="" className="min-w-0">
      <section
        ref={box}
        aria-label={`Table summary: ${filtersRows ? `${caption} and filter matches` : caption}`}
        data-orvek-table-summary=""
        data-orvek-table-summary-variant={variant}
        data-orvek-table-summary-scope={source ? 'source' : (context?.coverage ?? 'page')}
        data-orvek-table-summary-layout={isLarge ? 'fill' : undefined}
        // A box that hides some of its figures has to be scrolled by keys too.
        tabIndex={hidesSomething ? 0 : undefined}
        style={{ '--orvek-summary-n': metrics.length } as CSSProperties}
        className={cn(
          'focus-ring min-w-0 gap-3 pb-3',
          isLarge
            ? 'grid grid-cols-[repeat(auto-fit,minmax(clamp(8.5rem,calc((100%-(var(--orvek-summary-n)-1)*0.75rem)/var(--orvek-summary-n)),10rem),1fr))]'
            : 'flex overflow-x-auto max-sm:grid',
          !isLarge && PHONE_COLUMNS[Math.min(metrics.length, 4)],
        )}
      >
        {metrics.map((metric, at) => {
          // The values were mapped from the same metrics in the same order, so the index fits both
          // lists.
          const value = values[at] ?? { at: 'pending' }
          const active = isActive(metric, columnFilters)
          const { filter } = metric
          // Copies the filters without this card's column. The caller's object stays as it was,
          // and the filters of other columns survive a switch off.
          const { [filter?.columnId ?? '']: _, ...others } = columnFilters
          // There is one filter per column, so switching on replaces whatever that column had.
          // From { other: x }, a card for size gives { other: x, size: 1 }, and a second press
          // gives { other: x } again.
          const press = () =>
            filter && onColumnFiltersChange?.(active ? others : { ...columnFilters, [filter.columnId]: filter.value })
          // The press is passed only for a metric with a filter, since its presence makes the card
          // a button. Retry goes only to cards that depend on the box's source; a metric with its
          // own source would gain nothing from asking that one again.
          return (
            <SummaryCard
              key={metric.id}
              metric={metric}
              value={value}
              active={active}
              showsHint={hints === 'shown'}
              onPress={filter && press}
              canPress={
                onColumnFiltersChange !== undefined && value.at === 'known' && (canReadRows || Boolean(metric.source))
              }
              error={source?.error}
              onRetry={source?.error && !metric.source ? source.onRetry : undefined}
            />
          )
        })}
      </section>
    </div>
  )
  // Through a portal the cards land elsewhere in the page but stay in this React tree, so they
  // keep the contexts of the table.
  return summary.portalInto ? createPortal(drawn, summary.portalInto) : drawn
}

/** By the number of cards. */
const PHONE_COLUMNS = ['', 'max-sm:grid-cols-1', 'max-sm:grid-cols-2', 'max-sm:grid-cols-3', 'max-sm:grid-cols-2']

/**
 * The card decides nothing about filters or sources; the box has settled that by what it passes or
 * leaves out.
 */
interface SummaryCardProps<Row> {
  metric: SummaryMetric<Row>
  value: CardValue
  active: boolean
  showsHint: boolean
  /**
   * Its presence puts a button over the card, even one that canPress then disables. Without it,
   * the metric's href may put a link there.
   */
  onPress?: (() => void) | undefined
  canPress: boolean
  /** Of the source. */
  error?: unknown
  /**
   * Drawn only while the value is unavailable, so a source that is loading again shows no retry
   * even if its old error is still set.
   */
  onRetry?: (() => unknown) | undefined
}

/** It lies over the card, so that what else can be pressed there is no button within a button. */
const COVER_CLASS = 'focus-ring absolute inset-0 rounded-lg'

/**
 * The button or link is a sibling of the texts, laid over the whole card. Retry is raised with
 * z-10 to stay above that cover; without it a press on retry would land on the filter.
 */
function SummaryCard<Row>(props: SummaryCardProps<Row>) {
  const { metric, value, active, showsHint, onPress, canPress, error, onRetry } = props
  const { label, description, href } = metric
  // The host of the table may bring its own link component; HostLink serves where it brings none.
  const { Link = HostLink } = useOrvekDataTableHost()
  return (
    <div
      data-orvek-table-summary-card=""
      data-active={flag(active)}
      aria-busy={value.at === 'pending' || undefined}
      title={description}
      className={cn(
        'relative flex min-w-28 flex-col gap-0.5 rounded-lg px-3 py-2 max-sm:min-w-0',
        active ? 'bg-primary/10' : 'bg-muted/50',
        !active && (onPress || href) && 'has-[button:enabled:hover]:bg-muted has-[a:hover]:bg-muted',
      )}
    >
      <span data-orvek-table-summary-label="" title={label} className="truncate text-caption text-muted-foreground">
        {label}
      </span>
      <span
        data-orvek-table-summary-value=""
        className="flex min-h-5 items-center gap-1 truncate font-semibold tabular-nums"
      >
        <FigureText value={value} label={label} />
        {onRetry && value.at === 'unavailable' && (
          <Button
            variant="quiet"
            placement="cell-glyph"
            icon={<RotateCcwGlyph />}
            aria-label={`Retry ${label}`}
            title={errorSentenceOf(error) ?? `Retry ${label}`}
            data-orvek-table-summary-retry=""
            className="relative z-10"
            onClick={() => onRetry()}
          />
        )}
      </span>
      {showsHint && description && (
        <span data-orvek-table-summary-description="" className="text-caption text-muted-foreground">
          {description}
        </span>
      )}
      {onPress ? (
        <button
          type="button"
          data-orvek-table-summary-filter=""
          aria-label={`Filter by ${label}`}
          aria-pressed={active}
          disabled={!canPress}
          onClick={onPress}
          className={COVER_CLASS}
        />
      ) : (
        href && (
          <span data-orvek-table-summary-link="">
            <Link href={href} className={COVER_CLASS}>
              <span className="sr-only">View {label}</span>
            </Link>
          </span>
        )
      )}
    </div>
  )
}

function FigureText({ value, label }: { value: CardValue; label: string }) {
  if (value.at === 'pending') return <Skeleton className="h-4 w-12" />
  // The label is part of the spoken name, since 'Unavailable' alone would not tell which figure is
  // meant.
  if (value.at === 'unavailable') {
    return (
      <span
        role="img"
        aria-label={`${label} is unavailable`}
        // The page itself says that the rows could not be read.
        data-echoes-read={flag(value.echoesRead)}
        className="font-normal text-muted-foreground"
      >
        Unavailable
      </span>
    )
  }
  // Numbers are formatted as counts, 0 included, and text is shown as it came. A null is a known
  // answer without a value and shows NO_VALUE, whereas undefined was already made unavailable by
  // summaryCardValue.
  const { value: figure } = value
  return typeof figure === 'number' ? formatCount(figure) : (figure ?? NO_VALUE)
}
