import { Button } from '@quendal/design-system/control-button'
import type { MenuSection } from '@quendal/design-system/item-menu/entries'
import { LazyItemMenu } from '@quendal/design-system/item-menu/lazy-item-menu'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import { toast } from '@quendal/kit/notify'
import * as table from './edited-table'
import type { Change, TableEditor } from './use-table-editing'

interface Actions {
  /** Reads the newest editor when the menu is opened, so that no row is drawn anew for it. */
  editorNow(): TableEditor
}

interface EditMenuProps {
  label: string
  sections(): readonly MenuSection[]
}

const EditMenu = ({ label, sections }: EditMenuProps) => (
  <LazyItemMenu config={() => ({ sections: sections() })}>
    <Button
      variant="quiet"
      size="sm"
      icon={<EllipsisGlyph />}
      aria-label={label}
      title={label}
      data-table-edit-menu=""
      className="opacity-0 focus-visible:opacity-100 group-hover/edit:opacity-100 aria-expanded:opacity-100 pointer-coarse:opacity-100"
    />
  </LazyItemMenu>
)

/** Makes the entries of the menus for a row and for a column. */
function entriesFor(editor: TableEditor) {
  const added = (id: string, label: string, change: Change, words: string) => ({
    id,
    label,
    onSelect() {
      editor.change(change)
      toast.success(words)
    },
  })
  const taken = (id: string, label: string, change: Change, words: string, tone?: 'destructive') => ({
    id,
    label,
    ...(tone && { tone }),
    onSelect: () => editor.changeWithUndo(change, words),
  })
  return { added, taken }
}

export function RowActionsMenu({ rowId, editorNow }: Actions & { rowId: number }) {
  function sections(): MenuSection[] {
    const editor = editorNow()
    const place = editor.working.rows.findIndex(({ id }) => id === rowId)
    const { added, taken } = entriesFor(editor)
    const at = (change: (now: table.EditedTable, place: number) => table.EditedTable) => (now: table.EditedTable) =>
      change(now, place)
    const remove = taken('delete', 'Delete row', at(table.deleteRow), 'Row archived', 'destructive')
    return [
      {
        id: 'add',
        items: [
          added('above', 'Insert above', at(table.insertRowAbove), 'Row inserted above'),
          added('below', 'Insert below', at(table.insertRowBelow), 'Row inserted below'),
          added('duplicate', 'Duplicate row', at(table.duplicateRow), 'Row duplicated'),
        ],
      },
      {
        id: 'take',
        items: [
          taken('clear', 'Clear Row', at(table.clearRow), 'Row cleared'),
          {
            ...remove,
            onSelect() {
              remove.onSelect()
              if (editor.mode === rowId) editor.start('header')
            },
          },
        ],
      },
    ]
  }
  return <EditMenu label="Row actions" sections={sections} />
}

export function ColumnActionsMenu({ column, editorNow }: Actions & { column: number }) {
  function sections(): MenuSection[] {
    const { added, taken } = entriesFor(editorNow())
    const at = (change: (now: table.EditedTable, place: number) => table.EditedTable) => (now: table.EditedTable) =>
      change(now, column)
    return [
      {
        id: 'add',
        items: [
          added('before', 'Insert before', at(table.insertColumnBefore), 'Column inserted before'),
          added('after', 'Insert after', at(table.insertColumnAfter), 'Column inserted after'),
          added('duplicate', 'Duplicate column', at(table.duplicateColumn), 'Column duplicated'),
        ],
      },
      {
        id: 'take',
        items: [
          taken('clear', 'Clear Column', at(table.clearColumn), 'Column cleared'),
          taken('delete', 'Delete column', at(table.deleteColumn), 'Column deleted', 'destructive'),
        ],
      },
    ]
  }
  return <EditMenu label="Column actions" sections={sections} />
}
