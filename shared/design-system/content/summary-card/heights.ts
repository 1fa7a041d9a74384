import { entryCount, isCaptioned, missingOf, normalizedBody, type SummaryCardBody } from './body'
import { limitOf, placeholderRows, type SummaryCardProps, stateOf } from './card-state'

// In pixels. The card's classes and its style sheet draw the same.
const HEADER = 44
const HEADING_ROW = 28
const ROW = 36
const TEXT = 40
export const CHART = 128
const TREND = CHART + 8 + 16
const PADDING = 12
const LEAST_TILE = 72
const TILE_GAP = 8
const CAPTION = 20
const FAILED = 116
const INVITATION = { wide: 40, narrow: 60 }
const WIDE = 480
const EMPTY_LINE = 40

/** The height of so many entries, without the padding. */
export function bodyHeight(body: SummaryCardBody, entries: number, width: number): number {
  switch (body.kind) {
    case 'table':
      return HEADING_ROW + ROW * entries
    case 'list':
      return ROW * entries
    case 'text':
      return entries > 0 ? TEXT : 0
    case 'trend':
      return TREND
    case 'thumbnails': {
      const room = Math.max(LEAST_TILE, width - 2 * PADDING)
      const columns = Math.max(1, Math.floor((room + TILE_GAP) / (LEAST_TILE + TILE_GAP)))
      const tile = (room - TILE_GAP * (columns - 1)) / columns
      const rows = Math.ceil(entries / columns)
      const caption = body.items.some((item) => isCaptioned(item.caption)) ? CAPTION : 0
      return rows * (tile + caption) + TILE_GAP * Math.max(0, rows - 1)
    }
  }
}

/** How high the card will be at that width, in pixels, so that a page can lay out cards that are not drawn yet. */
export function summaryCardEstimatedHeight(card: SummaryCardProps, width: number): number {
  const invitation = HEADER + (width >= WIDE ? INVITATION.wide : INVITATION.narrow) + PADDING
  const body = normalizedBody(card.body)
  switch (stateOf(card)) {
    case 'loading': {
      const rows = placeholderRows(card)
      return rows === 0 ? invitation : HEADER + bodyHeight(body, rows, width) + PADDING
    }
    case 'failed':
      return FAILED
    case 'empty':
      return card.empty.headline ? invitation : HEADER + EMPTY_LINE
    case 'filled': {
      const missing = missingOf(body).length > 0 ? ROW : 0
      return HEADER + bodyHeight(body, Math.min(entryCount(body), limitOf(card)), width) + missing + PADDING
    }
  }
}
