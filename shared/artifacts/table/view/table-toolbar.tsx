/*
 * Draws the tools above a table, or the edit toolbar in their place while the table is edited.
 * Which tools appear depends on the model: on a compact toolbar several of them move into the More
 * menu, and an open search makes the toolbar compact for as long as it lasts. Two things are kept
 * steady through these changes: the toolbar's height and the keyboard's place in it.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { BracesGlyph, ExternalLinkGlyph, PencilGlyph, TableGlyph } from '@quendal/icons/glyphs'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { toast } from '@quendal/kit/notify'
import { useBlockEdit } from '@quendal/rich-content/artifacts/fields/block-edit'
import { BlockControlsSlot } from '@quendal/rich-content/artifacts/fields/controls-slot'
import { useBlockControlsFor } from '@quendal/rich-content/artifacts/fields/use-block-controls-for'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen/full-screen-button'
import { useEffect, useRef, useState } from 'react'
import { ChartThisButton } from '../../table-chart/chart-this-button'
import { TableEditToolbar } from '../editing/edit-toolbar'
import { TableMoreMenu, TableSaveToMenu, VisibleColumnsMenu } from './table-menus'
import { TableSearchBox } from './table-search-box'
import { useAutoButtonTitles } from './use-auto-button-titles'
import type { TableModel } from './use-table-model'

/**
 * One handler, turning.turn, serves both states; savedTableId decides only the icon and the
 * wording. On a compact toolbar the visible label goes, and aria-label still names the button.
 */
function TurnIntoTableButton({ model: { turning, isCompact } }: { model: TableModel }) {
  if (!turning.available) return null
  const isSaved = turning.savedTableId !== undefined
  const label = isSaved ? 'Open table' : 'Turn into a table'
  return (
    <Button
      icon={isSaved ? <ExternalLinkGlyph /> : <TableGlyph />}
      busy={turning.busy}
      aria-label={label}
      title={isSaved ? 'Open the table these rows were saved to' : 'Make these rows a real table you own'}
      data-keep-label=""
      data-table-turn-into=""
      onClick={turning.turn}
    >
      {!isCompact && label}
    </Button>
  )
}

/** What can be done with the table. While rows arrive it holds its place, and nobody can press it. */
export function TableToolbar({ model: given, content }: { model: TableModel; content: string }) {
  const isSearching = given.view.searchOpen
  // An open search takes the room of the optional tools, which stand in the menu meanwhile.
  const model = { ...given, isCompact: given.isCompact || isSearching }
  // Taken from the widened model, not from the given one, so that the toolbar and its menus agree.
  // With a search open on a wide toolbar, the Data button goes and the More menu, given the same
  // model, offers "Show as data".
  const { table, editor, view, isCompact, isFinished, canWrite, canEdit, isMenuDrawn, showChart } = model
  const { isEditing, start } = editor
  const { actions } = useBlockActions()
  const controls = useBlockControlsFor('table', content, useBlockEdit())

  // The table must not move up either, where fewer tools need fewer lines.
  const bar = useRef<HTMLDivElement>(null)
  // The height in pixels, measured just before a search opens. It serves as the least height only
  // while searching outside edit mode, and is undefined until the first search.
  const [heightBefore, setHeightBefore] = useState<number>()

  // "Save" and "Cancel" go with the edit mode, and the keyboard stays in the toolbar.
  const editButton = useRef<HTMLButtonElement>(null)
  // Holds the mode as of the last run of the effect, so the focus moves only when editing ends,
  // not when the toolbar first mounts.
  const wasEditing = useRef(false)
  // When a focused button is removed, the focus falls back to the body. Only then is it moved to
  // the edit button; a person who has gone elsewhere meanwhile is left there. The effect runs
  // after the commit, when the edit button is mounted again.
  useEffect(() => {
    if (wasEditing.current && !isEditing && document.activeElement === document.body) {
      editButton.current?.focus({ preventScroll: true })
    }
    // Must follow the comparison above, which needs the earlier value.
    wasEditing.current = isEditing
  }, [isEditing])

  // While rows arrive the tools are laid out but invisible. The search box is then drawn even for
  // one row or none, to hold its room; in a finished table it needs at least two rows.
  return (
    <div
      ref={useMergedRefs(bar, useAutoButtonTitles())}
      role="toolbar"
      aria-label="Table actions"
      data-block-header=""
      data-table-bar-pending={isFinished ? undefined : ''}
      aria-hidden={!isFinished || undefined}
      className={cn(
        'mb-1.5 flex min-w-0 flex-wrap items-center justify-end gap-1',
        !isFinished && 'pointer-events-none invisible',
      )}
      style={{ minHeight: isSearching && !isEditing ? heightBefore : undefined }}
    >
      {isEditing ? (
        <TableEditToolbar editor={editor} />
      ) : (
        <>
          {canWrite && <TurnIntoTableButton model={model} />}
          {(table.rows.length > 1 || !isFinished) && (
            <TableSearchBox view={view} onOpen={() => setHeightBefore(bar.current?.offsetHeight)} />
          )}
          {!isCompact && table.headers.length > 1 && <VisibleColumnsMenu model={model} />}
          {!isCompact && (
            <>
              <Button
                icon={<BracesGlyph />}
                data-table-data=""
                title="Show the rows as data"
                onClick={model.toggleData}
              >
                Data
              </Button>
              <ChartThisButton table={table} active={showChart} onToggle={model.toggleChart} />
              {canWrite && <TableSaveToMenu model={model} />}
            </>
          )}
          {canEdit && (
            <Button
              ref={editButton}
              icon={<PencilGlyph />}
              onClick={() => {
                // Names no place to edit, unlike openCell in the grid, which passes a row or
                // 'header'.
                start()
                toast.info('Edit mode activated')
              }}
            >
              Edit
            </Button>
          )}
          <BlockControlsSlot controls={controls} title="Table" />
          {!isMenuDrawn && <TableMoreMenu model={model} />}
          {actions}
          {!model.isExpanded && <KindFullScreenButton />}
        </>
      )}
    </div>
  )
}
