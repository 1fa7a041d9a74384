import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { NearRows } from '@quendal/design-system/rows/near-rows'
import { ArrowDownGlyph, ArrowUpDownGlyph, ArrowUpGlyph, CopyGlyph, TableGlyph } from '@quendal/icons/glyphs'
import { notifyCopyResult, useClipboard } from '@quendal/kit/clipboard'
import { leftOutNote } from '@quendal/kit/format'
import { toast } from '@quendal/kit/notify'
import { tableDirection } from '@quendal/kit/text-direction'
import { useBlockEdit } from '@quendal/rich-content/artifacts/fields/block-edit'
import { BlockControlsSlot } from '@quendal/rich-content/artifacts/fields/controls-slot'
import { useBlockControlsFor } from '@quendal/rich-content/artifacts/fields/use-block-controls-for'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen/full-screen-button'
import { BlockHeaderRowBase } from '@quendal/rich-content/blocks/header/block-header-row'
import { useBlockMenuRow } from '@quendal/rich-content/blocks/menu/scope'
import { useOpenSaveToTable } from '@quendal/rich-content/blocks/table-hooks'
import { MarkdownTableScrollArea } from '@quendal/rich-content/prose/table-scroll-area'
import type { BlockViewProps } from '@quendal/rich-content/renderer/view-props'
import { useCallback, useMemo, useState } from 'react'
import { CsvRow } from './csv-row'
import { type CsvGrid, type CsvSort, nextSort, sortedPlaces, tableSize } from './grid'
import { type CsvCell, useCellEditing } from './use-cell-editing'
import { walkCells } from './walk-cells'

const ROW_PX = 30
/** Only the rows that are near are drawn, but each of them with all of its cells. */
const MOST_COLUMNS = 100

type CsvBlockProps = BlockViewProps['CsvBlock'] & { className?: string }

/** Comma- or tab-separated text as a grid, whose cells can be changed one by one. */
export default function CsvBlock({ content, delimiter, onCodeChange, isStreamActive, className }: CsvBlockProps) {
  const type = delimiter === '\t' ? 'TSV' : 'CSV'
  const { actions, selected } = useBlockActions()
  const edit = useBlockEdit()
  // The controls know commas and tabs. The cells themselves can be changed all the same.
  const controls = useBlockControlsFor(type.toLowerCase(), content, delimiter === ';' ? undefined : edit)
  const editing = useCellEditing({ content, delimiter, write: isStreamActive ? undefined : onCodeChange })
  const { grid } = editing
  const { copyText } = useClipboard({ notify: notifyCopyResult })
  const { copied, copies, flash } = useCopyFlash(2000)
  async function copy(): Promise<void> {
    if (await copyText(content)) flash()
  }
  useBlockMenuRow({
    id: 'copy',
    label: 'Copy block',
    icon: CopyGlyph,
    // Where blocks are presented as code, their menus leave such a row out. `host` keeps it.
    host: true,
    run: () => void copy(),
  })
  return (
    <div className={cn('my-3 min-w-0 rounded-lg', selected && 'ring-1 ring-primary', className)}>
      <BlockHeaderRowBase
        look="label"
        className="border-b-0"
        title={type}
        subtitle={tableSize(grid.rows.length, grid.headers.length)}
        streaming={isStreamActive}
        actions={
          <>
            <SaveToTable grid={grid} isArriving={isStreamActive} />
            <Button
              variant="quiet"
              icon={copied ? <CopiedCheck copies={copies} className="text-success-ink" /> : <CopyGlyph />}
              aria-label="Copy"
              title="Copy"
              onClick={copy}
            />
            <BlockControlsSlot controls={controls} title={type} />
          </>
        }
        hostActions={actions}
        fullScreen={<KindFullScreenButton />}
      />
      <MarkdownTableScrollArea className="max-h-140 overflow-y-auto rounded-md border border-border">
        <Grid editing={editing} />
      </MarkdownTableScrollArea>
    </div>
  )
}

function SaveToTable({ grid: { headers, rows }, isArriving }: { grid: CsvGrid; isArriving: boolean | undefined }) {
  const open = useOpenSaveToTable()
  if (!open) return null
  return (
    <Button
      variant="quiet"
      icon={<TableGlyph />}
      title="Save to table"
      collapse="container"
      // Else the rows that are still to come would be missing, and half of the last one.
      disabled={isArriving}
      onClick={() => {
        if (headers.length === 0 || rows.length === 0) toast.error('No CSV rows to save.')
        else open({ grid: { headers, rows } })
      }}
    >
      Save to table
    </Button>
  )
}

const SORT_WORDS = { asc: 'ascending', desc: 'descending' } as const

function Grid({ editing }: { editing: ReturnType<typeof useCellEditing> }) {
  const { grid, edited, edit } = editing
  const [sort, setSort] = useState<CsvSort>()
  const places = useMemo(() => sortedPlaces(grid, sort), [grid, sort])
  const shown = useMemo(() => places.map((row, index) => ({ row, index })), [places])
  // One for all draws, since a row is drawn anew only when it says something else.
  const latestEdit = useLatestRef(edit)
  const onEdit = useCallback((cell: CsvCell) => latestEdit.current?.(cell), [latestEdit])
  const headers = grid.headers.slice(0, MOST_COLUMNS)
  const direction = useMemo(() => tableDirection(grid.headers, grid.rows), [grid])
  const note = leftOutNote(headers.length, grid.headers.length, 'column')
  return (
    <table
      dir={direction}
      // A cell may read the other way than its table, and still stands below its head.
      className={cn('w-full border-collapse text-sm', direction === 'rtl' ? 'text-right' : 'text-left')}
      onKeyDown={walkCells}
    >
      {note && <caption className="px-2 py-1 text-start text-muted-foreground">{note}</caption>}
      <thead className="sticky top-0 z-1 bg-muted">
        <tr>
          <th scope="col" className="w-0 px-2 py-1 text-end font-normal text-muted-foreground">
            #
          </th>
          {headers.map((header, column) => {
            const sorted = sort?.column === column ? sort.direction : undefined
            const Arrow = sorted === 'asc' ? ArrowUpGlyph : sorted === 'desc' ? ArrowDownGlyph : ArrowUpDownGlyph
            return (
              <th
                // biome-ignore lint/suspicious/noArrayIndexKey: two columns may have one name.
                key={column}
                scope="col"
                aria-sort={sorted && SORT_WORDS[sorted]}
                className="p-0 text-start font-medium"
              >
                <button
                  type="button"
                  className="focus-ring group/sort flex w-full cursor-pointer items-center gap-1 rounded-sm px-2 py-1 text-start"
                  onClick={() => setSort(nextSort(sort, column))}
                >
                  <span dir="auto">{header}</span>
                  <Arrow
                    aria-hidden
                    className={cn(
                      'size-3 shrink-0',
                      sorted
                        ? 'text-primary'
                        : 'opacity-0 group-hover/sort:opacity-50 group-focus-visible/sort:opacity-50 pointer-coarse:opacity-50',
                    )}
                  />
                </button>
              </th>
            )
          })}
        </tr>
      </thead>
      <NearRows
        rows={shown}
        as="tbody"
        rowHeight={ROW_PX}
        columns={headers.length + 1}
        isWanted={({ row }) => row === edited?.row}
      >
        {({ row, index }) => (
          <CsvRow
            key={row}
            place={row}
            number={index + 1}
            cells={grid.rows[row] ?? []}
            width={headers.length}
            isFirst={index === 0}
            editing={row === edited?.row ? editing : undefined}
            onEdit={edit && onEdit}
          />
        )}
      </NearRows>
    </table>
  )
}
