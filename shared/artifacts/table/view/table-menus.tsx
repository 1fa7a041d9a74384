/*
 * Builds the toolbar's menus from the table model: one for the visible columns, one for saving
 * elsewhere and one for everything else. The choices call back into the model or into the push
 * hooks. The last menu also takes in rows registered for the surrounding block and, on a compact
 * toolbar, the chart, data and column tools that the toolbar leaves out. Its copy and download
 * formats come from tableFiles, which is loaded on demand, so the menu has to cope with their
 * absence.
 */
import { Button } from '@quendal/design-system/control-button'
import type { MenuItem, MenuSection } from '@quendal/design-system/item-menu/entries'
import { LazyItemMenu } from '@quendal/design-system/item-menu/lazy-item-menu'
import {
  AppWindowGlyph,
  BracesGlyph,
  ChartColumnGlyph,
  CheckGlyph,
  Columns3Glyph,
  CopyGlyph,
  DownloadGlyph,
  EllipsisGlyph,
  FileTextGlyph,
  PrinterGlyph,
  SaveGlyph,
} from '@quendal/icons/glyphs'
import { collectBlockMenuRows } from '@quendal/rich-content/blocks/menu/rows'
import { isChartable } from '@quendal/rich-content/figures/table-chart'
import { useGoogleSheetPush, useWorkbookPush } from '../transfer/use-pushes'
import { tableFiles } from '../transfer/use-table-transfers'
import type { TableModel } from './use-table-model'

export function VisibleColumnsMenu({ model }: { model: TableModel }) {
  const { table, columns, hiddenColumns, toggleColumn, showAllColumns } = model
  // Passed as a function, so that the items, one for each header, are not built by this
  // component's own render.
  const config = () => ({
    sections: [
      {
        id: 'columns',
        label: 'Visible columns',
        items: table.headers.map(
          (_, index): MenuItem => ({
            kind: 'checkbox',
            id: String(index),
            label: model.labelOf(index),
            checked: !hiddenColumns.has(index),
            // The index counts all headers, also hidden ones, and is the number that hiddenColumns
            // holds. It does not shift when other columns are hidden.
            onCheckedChange: () => toggleColumn(index),
          }),
        ),
      },
      {
        id: 'all',
        items: [{ id: 'all', label: 'Show all', hidden: hiddenColumns.size === 0, onSelect: showAllColumns }],
      },
    ],
  })
  return (
    <LazyItemMenu config={config}>
      <Button icon={<Columns3Glyph />} aria-label="Choose visible columns" title="Choose visible columns">
        {hiddenColumns.size > 0 && `(${columns.length}/${table.headers.length})`}
      </Button>
    </LazyItemMenu>
  )
}

/**
 * Each target is disabled on its own while it is at work, whereas the button shows busy as soon as
 * one of them is. The workbook's dialog stands beside the menu, not in it, so it does not depend
 * on the menu being open.
 */
export function TableSaveToMenu({ model }: { model: TableModel }) {
  const { turning, taken } = model
  const workbook = useWorkbookPush(taken)
  const sheet = useGoogleSheetPush(taken)
  // Has to come after the hooks above, since React needs them called in the same order in every
  // render. With no target available the menu would open empty, so nothing is drawn.
  if (!turning.available && !workbook.available && !sheet.available) return null
  const items: MenuItem[] = [
    { id: 'table', label: 'A table…', hidden: !turning.available, disabled: turning.busy, onSelect: turning.choose },
    {
      id: 'workbook',
      label: 'A workbook',
      hidden: !workbook.available,
      disabled: workbook.pushing,
      onSelect: workbook.send,
    },
    { id: 'sheet', label: 'A Google Sheet', hidden: !sheet.available, disabled: sheet.pushing, onSelect: sheet.send },
  ]
  return (
    <>
      <LazyItemMenu align="end" config={{ sections: [{ id: 'places', items }] }}>
        <Button
          icon={<SaveGlyph />}
          busy={turning.busy || workbook.pushing || sheet.pushing}
          aria-label="Save this table to…"
          data-keep-label=""
        >
          Save to
        </Button>
      </LazyItemMenu>
      {workbook.dialog}
    </>
  )
}

/**
 * Matches the attribute on the button in TableMoreMenu. moreSections finds that button through it,
 * so the two must change together.
 */
const MORE = '[data-table-more]'

/** Whatever else can be done with the table. What writes its files loads when the menu is approached. */
export function TableMoreMenu({ model }: { model: TableModel }) {
  // The config is a function that also carries load and ready. It counts as ready once
  // tableFiles.current() is no longer null; built before that, the menu has empty format lists
  // instead of failing.
  const config = Object.assign(() => ({ sections: moreSections(model) }), {
    load: tableFiles.load,
    ready: () => tableFiles.current() !== null,
  })
  return (
    <LazyItemMenu align="end" config={config}>
      <Button icon={<EllipsisGlyph />} aria-label="More table actions" title="More table actions" data-table-more="" />
    </LazyItemMenu>
  )
}

/**
 * Reads tableFiles and the document as they are at the moment of the call, so it belongs in the
 * menu's config and not in a render.
 */
function moreSections(model: TableModel): MenuSection[] {
  const { transfers, place, hasBlockRows, isCompact, openWindow, showChart, showData, hiddenColumns, table } = model
  const files = tableFiles.current()
  // The rows are collected from where the More button stands in the document. Before the table is
  // mounted there is no such element, and null is passed.
  const rows = hasBlockRows ? collectBlockMenuRows(place.current?.querySelector(MORE) ?? null) : []
  // Window is hidden when the block's rows are shown, because useTableMenuRows already registers
  // it there. The other entries appear only on a compact toolbar, so no tool is offered both here
  // and as a button.
  const own: MenuItem[] = [
    {
      id: 'window',
      label: 'Window',
      icon: AppWindowGlyph,
      hidden: !openWindow || hasBlockRows,
      onSelect: () => openWindow?.(),
    },
    {
      id: 'chart',
      label: showChart ? 'Hide chart' : 'Chart this',
      icon: ChartColumnGlyph,
      hidden: !isCompact || !isChartable(table),
      onSelect: model.toggleChart,
    },
    {
      id: 'data',
      label: showData ? 'Show table' : 'Show as data',
      icon: BracesGlyph,
      hidden: !isCompact,
      onSelect: model.toggleData,
    },
    {
      id: 'columns',
      label: 'Show all columns',
      icon: Columns3Glyph,
      hidden: !isCompact || hiddenColumns.size === 0,
      onSelect: model.showAllColumns,
    },
  ]
  // The format copied last carries a check mark in place of the copy icon. Until the files are
  // loaded the list is empty.
  const copies = (files?.COPY_FORMATS ?? []).map(
    ({ id, label }): MenuItem => ({
      id,
      label,
      icon: id === transfers.lastCopied ? CheckGlyph : CopyGlyph,
      dataAttributes: { 'data-table-copy': id },
      onSelect: () => transfers.copy(id, label),
    }),
  )
  const downloads = (files?.DOWNLOAD_FORMATS ?? []).map(
    ({ id, label }): MenuItem => ({
      id,
      label,
      icon: DownloadGlyph,
      dataAttributes: { 'data-table-download': id },
      onSelect: () => transfers.download(id),
    }),
  )
  // A block row's reason changes its part with the row's state: on a disabled row it becomes
  // disabledReason, on an enabled one the description. A row without a reason gets neither.
  return [
    {
      id: 'block',
      items: rows.map(({ id, label, icon, disabled, reason, run }) => ({
        id,
        label,
        icon,
        disabled,
        ...(reason && (disabled ? { disabledReason: reason } : { description: reason })),
        dataAttributes: { 'data-block-row': id },
        onSelect: run,
      })),
    },
    { id: 'view', items: own },
    {
      id: 'take',
      items: [
        {
          kind: 'submenu',
          id: 'copy',
          label: 'Copy as',
          icon: CopyGlyph,
          dataAttributes: { 'data-table-menu': 'copy' },
          sections: [{ id: 'formats', items: copies }],
        },
        {
          kind: 'submenu',
          id: 'download',
          label: 'Download',
          icon: DownloadGlyph,
          dataAttributes: { 'data-table-menu': 'download' },
          sections: [{ id: 'formats', label: 'Download as', items: downloads }],
        },
        {
          id: 'print',
          label: 'Print',
          icon: PrinterGlyph,
          dataAttributes: { 'data-table-print': '' },
          onSelect: transfers.print,
        },
      ],
    },
    {
      id: 'notes',
      items: [
        {
          id: 'notes',
          label: 'Save to notes',
          icon: FileTextGlyph,
          hidden: !transfers.saveToNotes,
          dataAttributes: { 'data-table-save-notes': '' },
          // The entry is hidden where saveToNotes is missing, so the optional call mainly
          // satisfies the type.
          onSelect: () => transfers.saveToNotes?.(),
        },
      ],
    },
  ]
}
