/*
 * Draws a card with a header and one body, whose look follows from a single state: loading,
 * failed, empty or filled. SummaryCard settles the loading flag first, derives the state from it
 * and then the places of the actions, and hands all three to the header and the body, so the two
 * can't disagree. The body picks a component by state, and a filled one picks again by the kind of
 * its content. Once the card is filled, layout effects on its root keep the titles of cut texts up
 * to date.
 */
import { Card, CardContent, CardHeader, CardTitle } from '@quendal/design-system/card'
import { cn } from '@quendal/design-system/cn'
import { ControlRow } from '@quendal/design-system/control-button'
import { EmptyState, EmptyStateCard } from '@quendal/design-system/empty-state'
import { IconButton } from '@quendal/design-system/icon-button'
import { HostLink } from '@quendal/design-system/links'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { ReadFailure, useHydrationLoading } from '@quendal/design-system/read-state'
import { ExternalLinkGlyph, InboxGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format/count'
import { useLayoutEffect, useRef } from 'react'
import { ActionButton } from './action-button'
import { normalizedBody, type SummaryCardBody } from './body'
import {
  limitOf,
  placeholderRows,
  type ShownActions,
  type SummaryCardProps,
  type SummaryCardState,
  shownActions,
  stateOf,
} from './card-state'
import { checkCuts, watchCuts } from './cut-titles'
import { bodyHeight } from './heights'
import { SummaryListBody } from './list-body'
import { LoadingBody } from './loading-body'
import { SummaryTableBody } from './table-body'
import { SummaryThumbnailsBody } from './thumbnails-body'
import { SummaryTrendBody } from './trend-body'

interface PartProps {
  card: SummaryCardProps
  state: SummaryCardState
  actions: ShownActions
}

/** One area in short: a table, a list, a text, a trend or pictures. */
export function SummaryCard(props: SummaryCardProps) {
  // The hook may answer with another loading flag than the one passed in. All that follows must
  // read the flag from card, not from props, or the state and the placeholders would part ways.
  const { loading, marker } = useHydrationLoading(props.loading ?? false)
  const card = loading === props.loading ? props : { ...props, loading }
  const state = stateOf(card)
  const parts = { card, state, actions: shownActions(card, state) }
  const root = useRef<HTMLDivElement>(null)
  // It has no dependency list on purpose: any redraw can change a text and so whether it is cut.
  // As a layout effect it measures after the elements are in place and before the browser paints
  // them.
  useLayoutEffect(() => {
    if (state === 'filled') checkCuts(root.current)
  })
  // The watcher covers changes of size between redraws. It is set up anew when the state changes,
  // not at each redraw, and what watchCuts returns becomes the effect's cleanup.
  useLayoutEffect(() => (state === 'filled' && root.current ? watchCuts(root.current) : undefined), [state])
  return (
    <Card
      ref={root}
      shadow="none"
      data-summary-card=""
      data-summary-card-state={state}
      aria-busy={state === 'loading' || undefined}
      {...marker}
      className={cn('orvek-summary-card', card.className)}
    >
      <Header {...parts} />
      <Body {...parts} />
    </Card>
  )
}

/**
 * The place after the title holds one thing at most: the count, the state word of a text body, or
 * a placeholder for the count. A count of 0 is shown. A count of null shows a placeholder while
 * loading but no number afterwards, whereas an undefined one has no placeholder either.
 */
function Header({ card, state, actions }: PartProps) {
  const { title, count, href, body } = card
  return (
    <CardHeader
      data-summary-card-header=""
      stack="none"
      layoutGap="sm"
      className="min-h-11 flex-row items-center px-3 py-0"
    >
      <CardTitle row size="sm" className="min-w-0 flex-1">
        <span data-summary-card-title="" className="min-w-0">
          {title}
        </span>
        {state === 'filled' && count != null ? (
          <span data-summary-card-count="" className="font-normal text-footnote text-muted-foreground tabular-nums">
            {typeof count === 'number' ? formatCount(count) : count}
          </span>
        ) : state === 'filled' && body.kind === 'text' && body.state ? (
          <span data-summary-card-state-word="" className="font-normal text-footnote text-muted-foreground">
            {body.state}
          </span>
        ) : (
          state === 'loading' &&
          count !== undefined && <Skeleton data-summary-card-count-loading="" shape="caption" width="2xs" />
        )}
      </CardTitle>
      <ControlRow nowrap className="shrink-0">
        <ActionButton action={actions.inHeader} />
        {actions.hasOpenLink && href && (
          <IconButton
            asChild
            icon={ExternalLinkGlyph}
            tooltip={`Open ${title}`}
            aria-label={`Open ${title}`}
            data-summary-card-open=""
          >
            <HostLink href={href} />
          </IconButton>
        )}
      </ControlRow>
    </CardHeader>
  )
}

/** The width for which a body without a known one keeps its height. */
const ASSUMED_WIDTH_PX = 480
/**
 * The same 12 pixels as the pb-3 of a padded body, which bodyHeight leaves out. The two have to
 * change together.
 */
const BOTTOM_PX = 12

function Body(props: PartProps) {
  const { card, state } = props
  const { reserveRows } = card
  const rows = placeholderRows(card)
  // Failed and empty contents bring their own spacing, and so must a loading body without
  // placeholder rows. Padding here as well would make those states taller than estimated.
  const isPadded = state === 'filled' || (state === 'loading' && rows > 0)
  // Zero, a negative number and NaN all reserve nothing, since none of them is above 0. A usable
  // number sets a minimum height in every state, so that the page below moves less when the
  // content arrives.
  const reserved = reserveRows !== undefined && reserveRows > 0 ? reserveRows : undefined
  return (
    <CardContent
      data-summary-card-body=""
      data-summary-card-reserved={reserved}
      className={cn('p-0', isPadded && 'px-3 pb-3')}
      style={
        reserved
          ? { minHeight: bodyHeight(normalizedBody(card.body), reserved, ASSUMED_WIDTH_PX) + BOTTOM_PX }
          : undefined
      }
    >
      <BodyContent {...props} />
    </CardContent>
  )
}

/**
 * Each state uses its own part of the card: the error for failed, the texts in empty for empty,
 * the body for loading and filled. The action places are exclusive to the empty state here; the
 * header draws its own.
 */
function BodyContent({ card, state, actions }: PartProps) {
  const { title, empty } = card
  const icon = empty.icon ?? <InboxGlyph />
  switch (state) {
    case 'loading':
      return <LoadingBody body={normalizedBody(card.body)} rows={placeholderRows(card)} />
    // The title goes into the middle of a sentence, so "Orders" becomes "Couldn't load orders".
    case 'failed':
      return (
        <ReadFailure
          error={card.error}
          what={title.toLowerCase()}
          onRetry={card.onRetry}
          state={card.errorState}
          className="mx-3 mb-3"
        />
      )
    case 'empty':
      return empty.headline ? (
        <div data-summary-card-empty="" data-summary-card-invitation="" className="px-3 pb-3">
          <EmptyStateCard
            size="card"
            icon={icon}
            title={empty.headline}
            action={
              actions.inInvitation && (
                <ActionButton action={actions.inInvitation} invitation={empty.actionLabel || true} />
              )
            }
          />
        </div>
      ) : (
        <div data-summary-card-empty="" className="flex h-10 items-center gap-2 px-3 pb-2">
          <EmptyState compact align="start" icon={icon} title={empty.label} className="min-w-0 flex-1 p-0" />
          <ActionButton action={actions.inLine} />
        </div>
      )
    // The body is normalized here as it is for loading and for the reserved height, so the
    // components below needn't deal with unusable input themselves.
    case 'filled':
      return <FilledBody body={normalizedBody(card.body)} limit={limitOf(card)} title={title} />
  }
}

/**
 * The limit counts rows, items or pictures, so a text and a trend do without it. The title goes to
 * the trend alone, which needs a name for its drawing.
 */
function FilledBody({ body, limit, title }: { body: SummaryCardBody; limit: number; title: string }) {
  switch (body.kind) {
    case 'table':
      return <SummaryTableBody {...{ body, limit }} />
    case 'list':
      return <SummaryListBody {...{ body, limit }} />
    case 'text':
      return (
        <p data-summary-card-text="" className="wrap-anywhere m-0 max-w-[72ch] text-sm">
          {body.text}
        </p>
      )
    case 'trend':
      return <SummaryTrendBody {...{ body, title }} />
    case 'thumbnails':
      return <SummaryThumbnailsBody {...{ body, limit }} />
  }
}
