import { useTable } from '@quendal/data-table/model/table-model'
import { useState } from 'react'
import { ColumnManager } from './column-manager'

/** Opens the column manager. The caller draws the button, which looks different in menus and sheets. */
export function useColumnManager() {
  const { columns } = useTable()
  const [open, setOpen] = useState(false)
  const dialog = (
    <ColumnManager
      open={open}
      onOpenChange={setOpen}
      columns={columns.all}
      order={columns.order}
      hidden={columns.hidden}
      folded={columns.folded}
      kept={columns.kept}
      defaults={columns.defaults}
      onApply={(order, hidden, kept) => columns.arrange({ order, hidden, kept })}
    />
  )
  return { dialog, openManager: () => setOpen(true), preload: () => void ColumnManager.preload() }
}
