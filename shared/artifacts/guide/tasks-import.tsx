import { UploadGlyph } from '@quendal/icons/glyphs'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import {
  ImportIntoTasksDialog,
  type ImportIntoTasksProps,
  useCanImportIntoTasks,
} from '@quendal/rich-content/blocks/app-bindings/imports'
import { useState } from 'react'

type ImportSource = Pick<ImportIntoTasksProps, 'source' | 'checkboxState'>

/** Brings what stands in a guide into the tasks of the application around. */
export function useTasksImport({ source, checkboxState }: ImportSource) {
  const available = useCanImportIntoTasks()
  const [isOpen, setOpen] = useState(false)
  return {
    available,
    open: () => setOpen(true),
    dialog: isOpen && (
      <ImportIntoTasksDialog isOpen onClose={() => setOpen(false)} source={source} checkboxState={checkboxState} />
    ),
  }
}

type TasksImport = ReturnType<typeof useTasksImport>

export const tasksImportRow = (
  { available, open }: TasksImport,
  { label = 'Import into Tasks', icon = UploadGlyph }: Partial<Pick<MenuItem, 'label' | 'icon'>> = {},
): MenuItem => ({ key: 'tasks', label, icon, hidden: !available, showToast: false, action: open })
