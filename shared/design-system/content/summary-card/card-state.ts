import type { ReactNode } from 'react'
import { entryCount, missingOf, normalizedBody, type SummaryCardBody } from './body'

export interface SummaryCardAction {
  readonly label: string
  readonly href?: string
  onSelect?(): unknown
  /** Leads into a fuller place, and so takes the place of the card's link. */
  readonly door?: boolean
  readonly icon?: ReactNode
  readonly iconOnly?: boolean
}

export interface SummaryCardEmpty {
  /** Invites to the first entry. */
  readonly headline?: string
  /** The quiet line of a card without a headline. */
  readonly label?: string
  readonly icon?: ReactNode
  readonly actionLabel?: string
}

export interface SummaryCardProps {
  title: string
  count?: number | string | null
  /** The address of the full view. */
  href?: string
  action?: SummaryCardAction
  body: SummaryCardBody
  empty: SummaryCardEmpty
  /** The most entries that are drawn. */
  limit?: number
  loading?: boolean
  loadingRows?: number
  /** Keeps the height of so many rows. */
  reserveRows?: number
  error?: unknown
  errorState?: string
  onRetry?(): unknown
  className?: string
}

export type SummaryCardState = 'loading' | 'failed' | 'empty' | 'filled'

export function stateOf({ loading, error, body }: SummaryCardProps): SummaryCardState {
  if (loading) return 'loading'
  if (error != null && error !== false) return 'failed'
  const drawn = normalizedBody(body)
  return entryCount(drawn) + missingOf(drawn).length === 0 ? 'empty' : 'filled'
}

const wholeNumber = (number: number | undefined): number | undefined =>
  number !== undefined && Number.isFinite(number) ? Math.floor(number) : undefined

export function limitOf({ limit, body }: SummaryCardProps): number {
  const wanted = wholeNumber(limit)
  return wanted !== undefined && wanted > 0 ? wanted : body.kind === 'thumbnails' ? 8 : 5
}

export const placeholderRows = ({ loadingRows, reserveRows, empty }: SummaryCardProps): number =>
  Math.max(0, wholeNumber(loadingRows) ?? wholeNumber(reserveRows) ?? (empty.headline ? 0 : 3))

export interface ShownActions {
  readonly inHeader?: SummaryCardAction
  readonly inInvitation?: SummaryCardAction
  /** At the end of a quiet empty line. */
  readonly inLine?: SummaryCardAction
  readonly hasOpenLink: boolean
}

/** Where the card's action stands, and whether the link to the full view is still to be drawn. */
export function shownActions({ action, href, empty }: SummaryCardProps, state: SummaryCardState): ShownActions {
  if (action?.door) return { inHeader: action, hasOpenLink: false }
  if (state !== 'empty') return { inHeader: action, hasOpenLink: Boolean(href) }
  if (!empty.headline) return { inLine: action, hasOpenLink: Boolean(href) }
  const ownLink = !action && empty.actionLabel && href ? { label: empty.actionLabel, href } : undefined
  return { inInvitation: action ?? ownLink, hasOpenLink: Boolean(href) && !ownLink }
}
