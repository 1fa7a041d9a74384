/*
 * Draws a list of rows, each with optional number, dot, glyph, detail, status and doors. The list
 * cuts the rows to its limit and numbers them, the row lays out its parts, and the text becomes a
 * button, a link or plain text. A last item tells how many rows were left out.
 */
import { isGiven } from '@quendal/design-system/children'
import { runReported } from '@quendal/design-system/press/run-reported'
import type { ReactNode } from 'react'
import { addressOf } from '../address'
import { PeekDoorButton } from '../doors/door-button'
import { takeRowDoors } from '../doors/take-doors'
import type { PeekDoor } from '../doors/vocabulary'
import { PeekRowLink } from '../links'
import { LineGlyph, type PeekGlyph } from './glyph'
import { type PeekTone, toneOf } from './tones'

export interface PeekRow {
  /**
   * Must be unique within the list, since React tells rows apart by it.
   */
  readonly key: string
  readonly text: ReactNode
  /** The tooltip of the text. */
  readonly title?: string
  readonly detail?: ReactNode
  readonly glyph?: PeekGlyph
  /** Draws a dot. */
  readonly tone?: PeekTone
  readonly href?: string
  /**
   * Wins over the address: a row with both is a button, not a link.
   */
  onSelect?(): unknown
  readonly status?: { readonly text: string; readonly tone?: PeekTone; readonly hint?: string }
  readonly doors?: readonly PeekDoor[]
}

function RowText({ row: { text, href, onSelect } }: { row: PeekRow }) {
  // An address that is not accepted leaves the bare text.
  const address = addressOf(href)
  if (!onSelect) return address ? <PeekRowLink href={address}>{text}</PeekRowLink> : text
  return (
    <button
      type="button"
      className="orvek-peek-link block max-w-full truncate text-start"
      onClick={(event) => {
        // Keeps the click from also reaching a table row that drew the card's trigger.
        event.stopPropagation()
        runReported(onSelect)
      }}
    >
      {text}
    </button>
  )
}

/**
 * Numbers start at 1, so the check before drawing never meets a 0, which React would print.
 */
function Row({ row, number }: { row: PeekRow; number: number | undefined }) {
  const { status } = row
  const doors = takeRowDoors(row.doors)
  return (
    <li className="orvek-peek-row">
      {number && <span className="min-w-3 shrink-0 text-muted-foreground tabular-nums">{number}</span>}
      {row.tone && <span className="orvek-peek-dot" data-tone={toneOf(row.tone)} />}
      <LineGlyph glyph={row.glyph} />
      <div className="min-w-16 flex-1">
        <div title={row.title} className="truncate">
          <RowText row={row} />
        </div>
        {isGiven(row.detail) && <div className="orvek-peek-meta">{row.detail}</div>}
      </div>
      {status && (
        <span
          className="orvek-peek-toned max-w-2/5 truncate text-footnote/[inherit]"
          data-tone={toneOf(status.tone) ?? 'neutral'}
          title={status.hint}
        >
          {status.text}
        </span>
      )}
      {doors.length > 0 && (
        <div data-peek-no-drag="" className="orvek-peek-row-doors">
          {doors.map((door) => (
            <PeekDoorButton key={door.key} door={door} />
          ))}
        </div>
      )}
    </li>
  )
}

/** The last item of a list that a limit has shortened. */
export function MoreItem({ count }: { count: number }) {
  // Without a limit the count is 0 and no item appears.
  return count > 0 ? <li className="orvek-peek-meta list-none">+{count} more</li> : null
}

interface PeekRowsProps {
  rows: readonly PeekRow[]
  numbered?: boolean
  limit?: number
}

export function PeekRows({ rows, numbered = false, limit }: PeekRowsProps) {
  const List = numbered ? 'ol' : 'ul'
  // A limit of 0 is respected and shows no row. Three rows with a limit of 2 show two and "+1
  // more"; a limit above the length changes nothing.
  const shown = rows.slice(0, limit ?? rows.length)
  return (
    <List data-orvek-peek-rows="" className="flex flex-col gap-1.5">
      {shown.map((row, index) => (
        <Row key={row.key} row={row} number={numbered ? index + 1 : undefined} />
      ))}
      <MoreItem count={rows.length - shown.length} />
    </List>
  )
}
