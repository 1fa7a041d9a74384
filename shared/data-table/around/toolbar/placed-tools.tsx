import { ToolbarFacets } from '@quendal/data-table/around/tools/toolbar-facets'
import { ToolsOverflowMenu } from '@quendal/data-table/around/tools/tools-overflow-menu'
import { ToolsSheet } from '@quendal/data-table/around/tools/tools-sheet'
import type { ToolbarFacet } from '@quendal/data-table/model/settings/toolbar-settings'
import { useTable } from '@quendal/data-table/model/table-model'
import { useTableCopy } from '@quendal/data-table/model/use-table-copy'
import { SelectPageBox } from '@quendal/data-table/table/rows/select-page-box'
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import type { ReactNode, Ref } from 'react'
import { ToolbarSearch } from './toolbar-search'
import { KeptTools, ToolbarTools, type ToolbarToolsProps, useHasTools } from './toolbar-tools'
import { ViewCopy } from './view-copy'

type OverflowMode = 'inline' | 'menu' | 'sheet'

interface SheetToolsProps extends ToolbarToolsProps {
  facets: readonly ToolbarFacet[]
}

interface PlacedToolsProps extends SheetToolsProps {
  mode: OverflowMode
  /** The toolbar is one row, at whose end the tools stay. */
  isPinned: boolean
  isFolded: boolean
  pinnedRef: Ref<HTMLDivElement>
}

function SheetTools({ facets, ...tools }: SheetToolsProps) {
  const { settings, selection } = useTable()
  const { overflow = {}, facetCountState } = settings.toolbar ?? {}
  return (
    <>
      {selection.settings && <SelectPageBox />}
      <ToolsSheet label={overflow.label} top={overflow.sheetTop ?? <ToolbarSearch />}>
        <ToolbarFacets facets={facets} countState={facetCountState} />
        <ToolbarTools {...tools} />
        {overflow.pinned}
        {overflow.sheetExtras}
        <ViewCopy />
      </ToolsSheet>
      {overflow.primary}
    </>
  )
}

/** The tools of a table, as far as there is room: on the toolbar, in a menu, or in a sheet. */
export function PlacedTools({ mode, isPinned, isFolded, pinnedRef, facets, ...tools }: PlacedToolsProps) {
  const table = useTable()
  const { settings } = table
  const { overflow = {}, fillSlot } = settings.toolbar ?? {}
  const { primary, pinned, sheetExtras, keepOnRow } = overflow
  const hasCopy = useTableCopy(table) !== undefined
  const hasTools = useHasTools() || hasCopy
  if (mode === 'sheet') return <SheetTools {...tools} facets={facets} />

  const menu = (before: ReactNode, after: ReactNode) =>
    (hasTools || before || after) && (
      <ToolsOverflowMenu isFiltered={table.query.isFiltered}>
        {before}
        <ToolbarTools {...tools} hasKept={mode === 'menu' && !isFolded} />
        {after}
        {sheetExtras}
        <ViewCopy />
      </ToolsOverflowMenu>
    )
  if (!isPinned) {
    return mode === 'menu' ? (
      <>
        <KeptTools {...tools} />
        {pinned}
        {primary}
        {menu(null, null)}
      </>
    ) : (
      <>
        <ToolbarTools {...tools} />
        {pinned}
        {primary}
        <ViewCopy />
      </>
    )
  }
  const isMenu = mode === 'menu'
  return (
    <>
      {!isFolded && (isMenu ? <KeptTools {...tools} /> : <ToolbarTools {...tools} />)}
      {!isFolded && isMenu && keepOnRow?.before}
      {!isFolded && isMenu && keepOnRow?.after}
      <div
        ref={pinnedRef}
        data-orvek-table-toolbar-pinned=""
        data-orvek-table-toolbar-pinned-folded={flag(isFolded)}
        className={cn('sticky end-0 flex shrink-0 items-center gap-1 bg-background ps-1', fillSlot && 'ms-auto')}
      >
        {isFolded
          ? menu(
              <>
                <div data-orvek-table-toolbar-folded-search="" data-orvek-table-tools-keep-open="">
                  <ToolbarSearch />
                </div>
                {isMenu && keepOnRow?.before}
              </>,
              <>
                {isMenu && keepOnRow?.after}
                {pinned}
              </>,
            )
          : pinned}
        {!isFolded && isMenu && menu(null, null)}
        {primary}
        {!isFolded && !isMenu && <ViewCopy />}
      </div>
    </>
  )
}
