import { useStored } from '@quendal/data-table/model/live/stores'
import { useTable } from '@quendal/data-table/model/table-model'
import { UnsavedChangesBar } from './unsaved-changes-bar'

/** Offers to save what was changed: all of it, or what an automatic save could not bring through. */
export function UnsavedChanges() {
  const { edits, grid, settings } = useTable()
  const { count, isSaving } = useStored(edits.unsaved, (unsaved) => unsaved)
  if (!settings.editing?.onSave) return null
  return (
    <UnsavedChangesBar
      changeCount={count}
      saving={isSaving}
      onSave={() => edits.save()}
      onCancel={() => grid.controller.discard(() => edits.discard())}
    />
  )
}
