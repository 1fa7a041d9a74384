import { focusFirstField } from '@quendal/design-system/app-dialogs/form-parts'
import { Checkbox } from '@quendal/design-system/checkbox'
import { Button } from '@quendal/design-system/control-button'
import {
  Dialog,
  DialogContent,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogTitle,
} from '@quendal/design-system/dialog'
import { Input, Label } from '@quendal/design-system/fields'
import { CheckGlyph } from '@quendal/icons/glyphs'
import { useId, useState } from 'react'
import type { ChecklistItem } from './checklist'
import type { RowActionId } from './row-actions'

export interface OpenTaskDialog {
  readonly action: Exclude<RowActionId, 'archive' | 'restore'>
  /** The row that is renamed, or that a new one goes beside or below. */
  readonly item: ChecklistItem
}

interface TaskDialogProps extends OpenTaskDialog {
  onClose(): void
  onSubmit(title: string, isSubtask: boolean): void
}

export function TaskDialog({ action, item, onClose, onSubmit }: TaskDialogProps) {
  const isNew = action !== 'edit'
  const [title, setTitle] = useState(isNew ? '' : item.title)
  const [isSubtask, setSubtask] = useState(action === 'add-subtask' || item.type === 'subtask')
  const id = useId()
  return (
    <Dialog open onOpenChange={(isOpen) => !isOpen && onClose()}>
      <DialogContent onOpenAutoFocus={focusFirstField}>
        <form
          className="contents"
          onSubmit={(event) => {
            event.preventDefault()
            // React events of a dialog also reach the block that opened it.
            event.stopPropagation()
            if (title.trim() !== '') onSubmit(title, isSubtask)
            onClose()
          }}
        >
          <DialogHeader>
            <DialogTitle>{isNew ? 'Add New Task' : 'Edit Task'}</DialogTitle>
            <DialogDescription>Only in this view, until it closes.</DialogDescription>
          </DialogHeader>
          <div className="flex flex-col gap-2">
            <Label htmlFor={`${id}-title`}>Task title</Label>
            <Input
              id={`${id}-title`}
              placeholder="Enter task title"
              value={title}
              onChange={(event) => setTitle(event.target.value)}
            />
          </div>
          {isNew && (
            <div className="flex items-center gap-2">
              <Checkbox
                id={`${id}-subtask`}
                checked={isSubtask}
                onCheckedChange={(next) => setSubtask(next === true)}
              />
              <Label htmlFor={`${id}-subtask`}>
                {action === 'add-subtask' ? 'Add as subtask' : 'Create as subtask'}
              </Label>
            </div>
          )}
          <DialogFooter>
            <Button variant="outline" onClick={onClose}>
              Cancel
            </Button>
            <Button type="submit" variant="primary" icon={<CheckGlyph />}>
              {isNew ? 'Add' : 'Save'}
            </Button>
          </DialogFooter>
        </form>
      </DialogContent>
    </Dialog>
  )
}
