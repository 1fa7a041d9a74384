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

/** The actions for a row: first those that change it, then those that add a row beside it. */
export const rowActions = ({ type }: ChecklistItem, isArchived: boolean): readonly (readonly RowAction[])[] => [
  [EDIT, isArchived ? RESTORE : ARCHIVE],
  type === 'task' ? [...ADD, ADD_SUBTASK] : ADD,
]
