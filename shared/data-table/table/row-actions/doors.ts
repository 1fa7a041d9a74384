/*
 * Builds the icon buttons that lead from a row to more of it: at most one door that the table
 * itself opens, then the row's own page. Presses on the former pass the row's id to the handlers,
 * and a press on the latter passes the address to goTo.
 */
import type { RowHandlers } from '@quendal/data-table/model/live/row-handlers'
import type { IconAction } from '@quendal/design-system/row-actions/actions'
import { AppWindowGlyph, ExternalLinkGlyph, ListGlyph, PanelRightOpenGlyph } from '@quendal/icons/glyphs'
import type { TableDoor } from './row-offers'

interface DoorInput<Row> {
  readonly rowId: string
  readonly door: TableDoor | undefined
  /** Of the row's own page. */
  readonly href: string | undefined
  readonly handlers: RowHandlers<Row>
  goTo(href: string): void
}

const MUTED = { tone: 'muted' }

/** The ways to all that is known of a row: its window or its details, and its own page. */
export function rowDoors<Row>({ rowId, door, href, handlers, goTo }: DoorInput<Row>): readonly IconAction[] {
  const own = {
    detail: {
      ...MUTED,
      id: 'orvek-open-row',
      label: 'Open in side panel',
      icon: PanelRightOpenGlyph,
      onClick: () => handlers.openDetail(rowId),
    },
    window: {
      ...MUTED,
      id: 'orvek-open-row',
      label: 'Open in window',
      icon: AppWindowGlyph,
      onClick: () => handlers.openWindow(rowId),
    },
    folded: {
      ...MUTED,
      id: 'orvek-row-details',
      label: 'Details',
      icon: ListGlyph,
      dataAttributes: { 'data-orvek-table-fold-door': '' },
      onClick: () => handlers.openFoldedDetails(rowId),
    },
  }
  // With the door "folded" and an address, the list is Details, then Open full page. Without
  // either it is empty, and an empty address counts as none.
  return [
    ...(door ? [own[door]] : []),
    ...(href
      ? [
          {
            ...MUTED,
            id: 'orvek-row-page',
            label: 'Open full page',
            icon: ExternalLinkGlyph,
            dataAttributes: { 'data-orvek-record-page-door': '' },
            // DoorButtons finds this entry by its id and draws a link instead, so this handler
            // serves where the doors are passed on as plain actions, as to TableIconActions.
            onClick: () => goTo(href),
          },
        ]
      : []),
  ]
}
