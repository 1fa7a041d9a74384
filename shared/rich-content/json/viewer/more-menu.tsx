/*
 * Builds the rows for wrapping, full screen, copying and downloading, plus a line with the text's
 * size. JsonMoreMenu puts them into a plain column or, if the writing field add-ons bring a menu,
 * hands them to that one together with an object that acts as a text field. Either way each row
 * goes through JsonMenuRow, which starts the action, has its failure reported and closes the menu.
 */
import { runReported } from '@quendal/design-system/press/run-reported'
import { Tile } from '@quendal/design-system/tile'
import { useWritingFieldAddOns } from '@quendal/design-system/writing-add-ons'
import {
  CopyGlyph,
  DownloadGlyph,
  FileSpreadsheetGlyph,
  Maximize2Glyph,
  Minimize2Glyph,
  WrapTextGlyph,
} from '@quendal/icons/glyphs'
import { useClipboard } from '@quendal/kit/clipboard'
import { delimitedFromRecords } from '@quendal/kit/delimited-text'
import { formatBytes } from '@quendal/kit/format'
import { type ComponentType, useState } from 'react'
import { type JsonForm, writeJsonForm } from '../../source/json-text/format'
import { checkEdit } from './check-edit'
import type { JsonViewContext } from './context'
import { countLines } from './lines'
import { pluralCount } from './plural-count'
import type { JsonAction, OrvekJsonProps } from './props'
import { detectTabular, downloadText, downloadWorkbook, jsonFileStem } from './rows'

export interface JsonMoreMenuProps extends Pick<OrvekJsonProps, 'moreActions'> {
  ctx: JsonViewContext
  wraps: boolean
  onWrap(wraps: boolean): void
  isFullScreen: boolean
  onFullScreen(on: boolean): void
  close(): void
}

/** What is done rarely, with a host's own rows if it has any. */
export function JsonMoreMenu(props: JsonMoreMenuProps) {
  const { ctx, close } = props
  const { Menu: OfHost } = useWritingFieldAddOns()
  const rows = <MenuRows {...props} />
  const size = <TextSize text={ctx.prettyText} />
  // Both branches use the same rows and size line, so a new row belongs in MenuRows.
  if (!OfHost) {
    return (
      <div className="flex w-56 flex-col p-1">
        {rows}
        {size}
      </div>
    )
  }
  // The add-on menu expects a writing field, but the viewer has no textarea to offer. This object
  // answers from `ctx` instead, with no element and with the selection fixed at the start.
  const field = {
    kind: 'textarea' as const,
    text: ctx.prettyText,
    getText: () => ctx.prettyText,
    // Returns whether the text was taken. A viewer that can't be edited gets the empty object, so
    // `edit` is undefined and the answer is false; text from which `checkEdit` makes no edit ends
    // the same way, and nothing is written.
    write(text: string) {
      const { edit } = ctx.editable ? checkEdit(text) : {}
      if (edit) ctx.write(edit)
      return edit !== undefined
    },
    getSelection: () => ({ start: 0, end: 0 }),
    getElement: () => null,
    addOnProps: { surfaceName: ctx.surfaceName, enableCleanup: false, enableContextMenu: false },
    showCopyButton: false,
    flashCopied() {},
  }
  return <OfHost field={field} ownRows={rows} trailingRows={size} close={close} />
}

function MenuRows(props: JsonMoreMenuProps) {
  const { ctx, wraps, onWrap, isFullScreen, onFullScreen, moreActions = [], close } = props
  const { copyText } = useClipboard()
  // Made once per mounted menu, so the JSON, CSV and Excel downloads share one file name stem even
  // if the menu is drawn again in between.
  const [stem] = useState(jsonFileStem)
  // Kept in state so that the data isn't searched for a table on every drawing. Without data, or
  // when `ctx.tabular` is off, the search is skipped altogether.
  const [table] = useState(() => (ctx.hasData && ctx.tabular ? detectTabular(ctx.data) : undefined))
  // The empty lists give the download rows something to close over; those rows are disabled by
  // `noTable` in that case.
  const { rows, columns } = table?.isTabular ? table : { rows: [], columns: [] }
  const noTable = !table?.isTabular
  // Written from the document's `json` rather than from the pretty text that the JSON download
  // uses. The result is returned so that the row can wait on it for failures.
  const copyAs = (form: JsonForm) => copyText(writeJsonForm(ctx.document.json, form))
  // A plain function, not a component: one defined in here would be a new type on each drawing,
  // and React would mount its rows afresh.
  const row = (label: string, icon: JsonMenuRowProps['icon'], run: () => unknown, disabled = false) => (
    <JsonMenuRow label={label} icon={icon} disabled={disabled} onSelect={run} close={close} />
  )
  return (
    <>
      {moreActions.map((action) => (
        <OwnerAction key={action.key} action={action} close={close} />
      ))}
      {moreActions.length > 0 && <Separator />}
      {row(isFullScreen ? 'Exit full screen' : 'Full screen', isFullScreen ? Minimize2Glyph : Maximize2Glyph, () =>
        onFullScreen(!isFullScreen),
      )}
      {row(wraps ? 'Unwrap lines' : 'Wrap lines', WrapTextGlyph, () => onWrap(!wraps))}
      <Separator />
      {row('Copy minified', CopyGlyph, () => copyAs('minified'), !ctx.hasData)}
      {row('Copy condensed', CopyGlyph, () => copyAs('condensed'), !ctx.hasData)}
      <Separator />
      {row('Download JSON', DownloadGlyph, () => downloadText(`${stem}.json`, ctx.prettyText, 'application/json'))}
      {row(
        'Download CSV',
        DownloadGlyph,
        () => downloadText(`${stem}.csv`, delimitedFromRecords(rows, columns), 'text/csv'),
        noTable,
      )}
      {row('Download Excel', FileSpreadsheetGlyph, () => downloadWorkbook(rows, columns, `${stem}.xlsx`), noTable)}
      <Separator />
    </>
  )
}

interface JsonMenuRowProps {
  label: string
  icon?: ComponentType<{ className?: string }>
  disabled?: boolean
  /**
   * May return a promise, which is how `runReported` learns of a late failure.
   */
  onSelect(): unknown
  close(): void
}

const JsonMenuRow = ({ label, icon: Icon, disabled, onSelect, close }: JsonMenuRowProps) => (
  <Tile
    type="button"
    variant="quiet"
    menuRow
    dense
    className="w-full"
    icon={Icon && <Icon />}
    title={label}
    disabled={disabled}
    onClick={() => {
      // The menu is gone before a long action ends, so its failure has no button to show on.
      void runReported(onSelect)
      close()
    }}
  />
)

/**
 * The wrapper carries the reason as a tooltip, shown only while the action is disabled. `onSelect`
 * is called on the action itself, so an owner's method keeps its `this`.
 */
const OwnerAction = ({ action, close }: { action: JsonAction; close(): void }) => (
  <div
    data-json-action={action.key}
    data-disabled={action.disabled ? '' : undefined}
    title={action.disabled ? action.reason : undefined}
  >
    <JsonMenuRow
      label={action.label}
      icon={action.icon}
      disabled={action.disabled}
      onSelect={() => action.onSelect()}
      close={close}
    />
  </div>
)

const Separator = () => <hr className="my-1 border-border" />

function TextSize({ text }: { text: string }) {
  // `countLines` starts at 1, so an empty text needs its own case to show 0. The size beside it is
  // in UTF-8 bytes, not characters: `"é"` with its quotes has 3 characters and 4 bytes.
  const lines = text === '' ? 0 : countLines(text)
  return (
    <div className="px-2 py-1 text-footnote text-muted-foreground">
      {`${pluralCount(lines, 'line')} · ${formatBytes(new Blob([text]).size)}`}
    </div>
  )
}
