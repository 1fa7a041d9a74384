import { ArchiveGlyph, type Glyph, PencilGlyph, PlusGlyph, RotateCcwGlyph } from '@quendal/icons/glyphs'
import type { ChecklistItem } from './checklist'

export type RowActionId = 'edit' | 'archive' | 'restore' | 'add-above' | 'add-below' | 'add-subtask'

export interface RowAction {
  readonly id: RowActionId
  readonly label: string
  readonly icon: Glyph
}

const EDIT: RowAction = { id: 'edit', label: 'Edit', icon: PencilGlyph }
const ARCHIVE: RowAction = { id: 'archive', label: 'Archive', icon: ArchiveGlyph }
const RESTORE: RowAction = { id: 'restore', label: 'Restore', icon: RotateCcwGlyph }
const ADD: readonly RowAction[] = [
  { id: 'add-above', label: 'Add Above', icon: PlusGlyph },
  { id: 'add-below', label: 'Add Below', icon: PlusGlyph },
]
const ADD_SUBTASK: RowAction = { id: 'add-subtask', label: 'Add Subtask', icon: PlusGlyph }

/** What can be done with a row: with itself, and beside it. */
export const rowActions = ({ type }: ChecklistItem, isArchived: boolean): readonly (readonly RowAction[])[] => [
  [EDIT, isArchived ? RESTORE : ARCHIVE],
  type === 'task' ? [...ADD, ADD_SUBTASK] : ADD,
]
