import { NonEditableContextMenu } from '@quendal/rich-content/blocks/app-bindings/menus'
import { type ReactNode, useState } from 'react'
import { allItems, type ChecklistItem } from './checklist'
import { type CheckboxState, isArchived } from './marks'
import { type RowActionId, rowActions } from './row-actions'

interface ChecklistContextMenuProps {
  items: readonly ChecklistItem[]
  marks: CheckboxState
  onAction(action: RowActionId, item: ChecklistItem): void
  children: ReactNode
}

/** Offers the commands of the row under the pointer in the menu of the application around. */
export function ChecklistContextMenu({ items, marks, onAction, children }: ChecklistContextMenuProps) {
  const [itemId, setItemId] = useState<string>()
  const itemOf = (id: string | undefined) => allItems(items).find((item) => item.id === id)
  const item = itemOf(itemId)
  const commands =
    item &&
    rowActions(item, isArchived(item, marks)).flatMap((actions, part) => [
      ...(part > 0 ? [{ kind: 'separator', id: 'task-sep-add' }] : []),
      ...actions.map(({ id, label, icon }) => ({
        kind: 'item',
        id: `task-${id}`,
        label,
        icon,
        onSelect: () => onAction(id, item),
      })),
    ])
  return (
    <NonEditableContextMenu
      sourceFeature="tasks"
      resolveContextOnOpen={(target: Element | null) => {
        const row = target?.closest<HTMLElement>('[data-task-id]')
        const found = itemOf(row?.dataset.taskId)
        setItemId(found?.id)
        return found && { content: found.title }
      }}
      extraSections={commands && [{ id: 'task-actions', anchor: 'after-clipboard', items: commands }]}
    >
      {children}
    </NonEditableContextMenu>
  )
}
