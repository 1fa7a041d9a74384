import { useStored } from '@quendal/data-table/model/live/stores'
import type { TableCopy } from '@quendal/data-table/model/use-table-copy'
import { rowCopyPayload } from '@quendal/data-table/rules/copy/copy-settings'
import { useRowNavigation } from '@quendal/data-table/table/rows/open-row'
import { useRowBasis } from '@quendal/data-table/table/rows/row-basis'
import { DeferredCopyButtons } from '@quendal/design-system/copy-buttons'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { type IconAction, TableIconActions } from '@quendal/design-system/row-actions'
import { RowIconAction } from '@quendal/design-system/row-actions/row-icon-action'
import { RowBrivelLauncher } from '@quendal/design-system/row-brivel-launcher'
import {
  type RecordControls,
  type RowAction,
  RowMenuActionsProvider,
  TableRowControlsProvider,
} from '@quendal/design-system/table-contexts'
import { CircleDotGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useMemo } from 'react'
import { rowDoors } from './doors'
import { RecordPageDoor } from './record-page-door'
import type { RowOffers } from './row-offers'

interface OfferedRow<Row> {
  /** With the changes that aren't saved yet. */
  row: Row
  rowId: string
  controls: RecordControls
}

const all = <Value,>(value: Value) => value

/** Hosts may leave the icon out, and a button alone needs one. */
const withIcon = (action: RowAction): IconAction => ({ ...action, icon: action.icon ?? CircleDotGlyph })

function useOfferedRow<Row>({ row, rowId, controls }: OfferedRow<Row>) {
  const { offers, handlers } = useRowBasis<Row>()
  const offered = useStored(offers, all)
  const goTo = useRowNavigation()
  const href = offered.pageOf(row)
  const door = offered.doorOf(row)
  return {
    offered,
    href,
    door,
    actions: (offered.rowActions?.(row, controls) ?? []).map(withIcon),
    doors: rowDoors({ rowId, door, href, handlers: handlers.current, goTo }),
  }
}

function useRowCopy<Row>(copy: TableCopy<Row> | undefined, row: Row, rowId: string) {
  return useMemo(
    () =>
      copy &&
      rowCopyPayload(copy.spec, row, `${copy.sourceId}:row:${rowId}`, copy.isDefault ? copy.columns : undefined),
    [copy, row, rowId],
  )
}

interface DoorButtonsProps {
  doors: readonly IconAction[]
  href: string | undefined
}

/** The row's page is a link there, not a button, so that it can be opened in another window too. */
function DoorButtons({ doors, href }: DoorButtonsProps) {
  return (
    <>
      {doors.map((door) =>
        href && door.id === 'orvek-row-page' ? (
          <RecordPageDoor key={door.id} href={href} />
        ) : (
          <RowIconAction key={door.id} action={door} />
        ),
      )}
    </>
  )
}

interface IconsProps extends DoorButtonsProps {
  actions: readonly IconAction[]
  offered: Pick<RowOffers<never>, 'layout' | 'slots'>
  hostsCopy: boolean
}

/** A menu only stands there where it holds more than the doors, which have their own buttons then. */
function RowIcons({ actions, offered, hostsCopy, doors, href }: IconsProps) {
  if (actions.length === 0 && !hostsCopy) return <DoorButtons doors={doors} href={href} />
  const slots = offered.slots()?.map(withIcon)
  return (
    <TableIconActions
      actions={actions}
      inline={offered.layout.inline}
      slots={slots?.length ? slots : undefined}
      hostsCopy={hostsCopy}
      doors={doors}
    />
  )
}

function Strip<Row>(props: OfferedRow<Row> & { isCard?: boolean }) {
  const { row, rowId, controls, isCard = false } = props
  const { offered, actions, doors, href } = useOfferedRow(props)
  const { copy, copyPlacement } = offered
  const payload = useRowCopy(copy, row, rowId)
  const hostsCopy = payload !== undefined && copyPlacement === 'menu'
  // A press on a card opens it, and it shows all of its fields.
  const shownDoors = isCard ? doors.filter(({ id }) => id === 'orvek-row-page') : doors
  const icons = <RowIcons {...{ actions, offered, hostsCopy, href }} doors={shownDoors} />
  return (
    <TableRowControlsProvider value={controls}>
      {payload && !hostsCopy && <DeferredCopyButtons size="toolbar" {...payload} />}
      {hostsCopy ? (
        <RowBrivelLauncher copy={payload} placement="menu" controls={controls}>
          {icons}
        </RowBrivelLauncher>
      ) : (
        icons
      )}
    </TableRowControlsProvider>
  )
}

/** What stands at the end of a row: its copies, its actions and its doors. */
export function RowActionStrip<Row>(props: OfferedRow<Row> & { isCard?: boolean }) {
  return (
    <HostBoundary what="actions of a row" part={props.row}>
      <Strip {...props} />
    </HostBoundary>
  )
}

interface HostedActionsProps<Row> extends OfferedRow<Row> {
  columnId: string
  /** The host's own buttons. */
  children: ReactNode
}

/** A column of the host's own buttons. One of them takes in what the table offers, in place of a further column. */
export function HostedRowActions<Row>(props: HostedActionsProps<Row>) {
  const { row, rowId, controls, columnId, children } = props
  const { offered, actions, doors, href } = useOfferedRow(props)
  const { copy, copyPlacement, layout, hostColumnId, copyColumnId } = offered
  const payload = useRowCopy(copy, row, rowId)
  const isHost = columnId === hostColumnId
  const isCopy = columnId === copyColumnId
  const hasMenu = actions.length > 0
  // The copy goes into the menu of the row's actions, where there is one.
  const hostsCopy = isHost && hasMenu && payload !== undefined && copyPlacement === 'menu'
  const content = (
    <TableRowControlsProvider value={controls}>
      {isHost ? (
        <RowMenuActionsProvider
          actions={actions}
          strip={hasMenu && <TableIconActions actions={actions} inline={layout.inline} hostsCopy={hostsCopy} />}
        >
          {children}
        </RowMenuActionsProvider>
      ) : (
        children
      )}
    </TableRowControlsProvider>
  )
  return (
    <span data-orvek-tap-dense="" className="contents">
      {payload && isCopy && copyPlacement === 'inline' && <DeferredCopyButtons size="toolbar" {...payload} />}
      {payload ? (
        <RowBrivelLauncher copy={payload} placement={isCopy ? copyPlacement : 'inline'} controls={controls}>
          {content}
        </RowBrivelLauncher>
      ) : (
        content
      )}
      {isHost && <DoorButtons doors={doors} href={href} />}
    </span>
  )
}
