/*
 * Renders the buttons shown while a table is edited, all driven by the one `editor` passed in, so
 * it keeps no state of its own. Additions go through `change` and get a plain toast, while
 * clearing goes through `changeWithUndo`, whose notice can bring the contents back. Save and
 * Cancel are handed straight to the editor.
 */
import { Button } from '@quendal/design-system/control-button'
import { CheckGlyph, Columns3Glyph, PlusGlyph, XGlyph } from '@quendal/icons/glyphs'
import { toast } from '@quendal/kit/notify'
import { appendColumn, appendRow, clearAllContents } from './edited-table'
import type { TableEditor } from './use-table-editing'

export function TableEditToolbar({ editor }: { editor: TableEditor }) {
  const { change, changeWithUndo, working, save, cancel } = editor
  return (
    <>
      <Button
        icon={<PlusGlyph />}
        onClick={() => {
          change(appendRow)
          toast.success('Row added')
        }}
      >
        Add Row
      </Button>
      <Button
        icon={<Columns3Glyph />}
        onClick={() => {
          // The column lands last, as "New Column", or as "New Column 2" if that header is taken.
          change(appendColumn)
          toast.success('Column added')
        }}
      >
        Add Column
      </Button>
      <Button
        disabled={working.rows.length === 0 || working.columns.length <= 1}
        title="Clears all data cells. Preserves headers and the first column."
        onClick={() => changeWithUndo(clearAllContents, 'Contents cleared', 'The first column was kept')}
      >
        Clear All Contents
      </Button>
      <Button variant="primary" icon={<CheckGlyph />} onClick={save}>
        Save
      </Button>
      <Button icon={<XGlyph />} onClick={cancel}>
        Cancel
      </Button>
    </>
  )
}
