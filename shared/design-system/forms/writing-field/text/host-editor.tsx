/*
 * Lets the host's editor stand in for the text: the field hands down its id, looks and disabled
 * state, and the editor's events come back as the field's focused and hovered state.
 */
import { HostBoundary } from '@quendal/design-system/host-boundary'
import type { CSSProperties } from 'react'
import type { FieldEditor } from '../types'
import type { WritingField } from '../use-writing-field'

interface HostEditorProps {
  editor: FieldEditor
  field: WritingField
  className: string
  style: CSSProperties
  placeholder: string | undefined
}

/** The host's editor in the place of the text. */
export const HostEditor = ({ editor, field, ...looks }: HostEditorProps) => (
  <HostBoundary what="editor of a writing field">
    {editor.render({
      id: field.id,
      ...looks,
      disabled: field.disabled,
      onFocus: () => field.setFocused(true),
      onBlur: () => field.setFocused(false),
      // Any key ends the hovered state, though the pointer hasn't moved.
      onKeyDown: () => field.setHovered(false),
    })}
  </HostBoundary>
)
