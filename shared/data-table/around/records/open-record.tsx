/*
 * Shows the table's open rows in up to three places: a sheet for the active row, a sheet for
 * folded fields and a window. The table's model holds one id for each place, and closing a place
 * sets its id to null. Open turns an id into a row, then passes it to a panel or puts up the
 * notice for a missing record. The panels share one hook, which lays unsaved edits over the row
 * and wraps what the host draws.
 */
import { withValues } from '@quendal/data-table/model/editing/edited-values'
import { isDetailOn, isWindowOn } from '@quendal/data-table/model/row-destination'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { useTable } from '@quendal/data-table/model/table-model'
import { rowTitle } from '@quendal/data-table/rules/columns/row-words'
import { useRowEdits } from '@quendal/data-table/table/cells/cell-content'
import { RowSheet } from '@quendal/data-table/table/panels/row-sheet'
import { RecordPageDoor } from '@quendal/data-table/table/row-actions/record-page-door'
import { pageOf } from '@quendal/data-table/table/rows/open-row'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import type { RecordControls } from '@quendal/design-system/table-contexts'
import { capitalize } from '@quendal/kit/capitalize'
import type { ReactNode } from 'react'
import { ColumnFields, FoldedFields } from './column-fields'
import { MissingRow } from './missing-row'
import { RowWindow } from './row-window'
import { type OpenRow, useOpenRow } from './use-open-row'

/**
 * The grouping's noun goes before the selection's. Selection may be switched off and then has no
 * noun to read.
 */
const nounOf = <Row,>({ grouping, selection }: OrvekDataTableProps<Row>) =>
  grouping?.rowNoun ?? (selection ? selection.noun : undefined) ?? 'record'

interface HostPartProps<Row> {
  render: (row: Row, controls: RecordControls) => ReactNode
  row: Row
  controls: RecordControls
}

/** Drawn by itself, so that a host's part that throws spoils no more than itself. */
const Rendered = <Row,>({ render, row, controls }: HostPartProps<Row>) => render(row, controls)

/**
 * An error boundary catches only what throws in components below it, so the host's function has to
 * run inside Rendered and not while this element is being built.
 */
const HostPart = <Row,>(props: HostPartProps<Row>) => (
  <HostBoundary what="open row" part={props.row}>
    <Rendered {...props} />
  </HostBoundary>
)

/** All that the windows of a row show of it. */
function useShownRow<Row>(id: string, { row, index }: OpenRow<Row>) {
  const { settings, handlers } = useTable<Row>()
  const { values } = useRowEdits(id)
  // Title, fields and host parts see the row with its unsaved values, whereas the page address and
  // the controls are made from the row as it was opened.
  const shown = withValues(row, values)
  const href = pageOf({ settings }, row)
  const controls = handlers.current.buildRecordControls(row)
  const draw = (render: HostPartProps<Row>['render']) => <HostPart render={render} row={shown} controls={controls} />
  // The window's title setting serves the sheets too. Only null or undefined from it falls through
  // to the row's own words, and if those are empty, a noun such as "order" gives "Order details".
  return {
    index,
    shown,
    title:
      settings.window?.title?.(shown) ??
      (rowTitle(shown, settings.columns) || `${capitalize(nounOf(settings))} details`),
    headerActions: href && <RecordPageDoor href={href} />,
    draw,
    /** What the host draws of the row, and below it what the table has no room for. */
    drawWithFolded: (render: HostPartProps<Row>['render']) => (
      <>
        {draw(render)}
        <FoldedFields row={shown} index={index} />
      </>
    ),
  }
}

interface PanelProps<Row> {
  id: string
  open: OpenRow<Row>
  onClose(): void
}

function RowInWindow<Row>({ id, open, onClose }: PanelProps<Row>) {
  const { settings } = useTable<Row>()
  const { shown, index, title, headerActions, draw, drawWithFolded } = useShownRow(id, open)
  // The three are independent, and each may be missing. Without renderView the view falls back to
  // the table's own fields; the edit part never gets the folded fields below it.
  const { render, renderView, renderEdit } = settings.window ?? {}
  // The key makes a fresh window for each row, so state kept inside it, such as a half-finished
  // edit, doesn't carry over to the next row.
  return (
    <RowWindow
      key={id}
      isOpen
      onClose={onClose}
      title={title}
      headerActions={headerActions}
      viewContent={renderView ? drawWithFolded(renderView) : <ColumnFields row={shown} index={index} />}
      editContent={renderEdit && draw(renderEdit)}
    >
      {render && drawWithFolded(render)}
    </RowWindow>
  )
}

function RowInSheet<Row>({ id, open, onClose }: PanelProps<Row>) {
  const { settings } = useTable<Row>()
  const { shown, index, title, headerActions, drawWithFolded } = useShownRow(id, open)
  // Only a host's own drawing needs the folded fields added; ColumnFields goes by the full column
  // order already.
  const { render } = settings.detail ?? {}
  return (
    <RowSheet titleNode={title} headerActions={headerActions} onClose={onClose}>
      {render ? drawWithFolded(render) : <ColumnFields row={shown} index={index} />}
    </RowSheet>
  )
}

function FoldedInSheet<Row>({ id, open, onClose }: PanelProps<Row>) {
  // If no column is folded any more, for instance because the table grew wider, FoldedFields draws
  // nothing and the sheet shows its title alone.
  const { shown, index, title } = useShownRow(id, open)
  return (
    <RowSheet titleNode={title} onClose={onClose}>
      <FoldedFields row={shown} index={index} />
    </RowSheet>
  )
}

/**
 * Panel is generic because Open doesn't know the table's row type and only passes the found row
 * on.
 */
interface OpenProps {
  id: string
  onClose(): void
  Panel: <Row>(props: PanelProps<Row>) => ReactNode
}

function Open({ id, onClose, Panel }: OpenProps) {
  const { settings } = useTable()
  const open = useOpenRow(id)
  // Nothing is drawn while the row is still being sought, so the notice of a missing record
  // doesn't flash up before its row arrives. Both words must be ruled out before open can be used
  // as a row.
  if (open === 'pending') return null
  if (open !== 'missing') return <Panel id={id} open={open} onClose={onClose} />
  // All three places share this notice, so a missing row appears in a small window even when its
  // id was meant for a sheet.
  const noun = nounOf(settings)
  return (
    <RowWindow isOpen onClose={onClose} title={capitalize(noun)} height={360} width={480}>
      <MissingRow id={id} recordLabel={noun} resolve={settings.resolveMissingRow} onClose={onClose} />
    </RowWindow>
  )
}

/** A host that opens rows itself, and says nothing of details, shows the active row in a place of its own. */
const showsDetails = <Row,>(settings: OrvekDataTableProps<Row>) =>
  isDetailOn(settings) && !(settings.onRowOpen && !settings.detail)

/** The row that is open: in its window, beside the table, or as the record that isn't there. */
export function OpenRecord() {
  const { open, settings } = useTable()
  // The ids don't exclude one another, so several places can be open at once. The sheet for the
  // active row and the window also need their setting; the folded fields need only an id.
  const { activeId, windowId, foldedId } = open
  return (
    <>
      {activeId && showsDetails(settings) && (
        <Open id={activeId} Panel={RowInSheet} onClose={() => open.setActiveId(null)} />
      )}
      {foldedId && <Open id={foldedId} Panel={FoldedInSheet} onClose={() => open.setFoldedId(null)} />}
      {windowId && isWindowOn(settings) && (
        <Open id={windowId} Panel={RowInWindow} onClose={() => open.setWindowId(null)} />
      )}
    </>
  )
}
