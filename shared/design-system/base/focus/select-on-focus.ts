import { type FocusEvent, type MouseEvent, useRef } from 'react'

/**
 * For a field whose text is replaced more often than edited: it is selected when the keyboard comes. The press that
 * brought it, or the first one after, would set the caret and undo that, so its release selects again.
 */
export function useSelectOnFocus() {
  const selectsOnRelease = useRef(false)
  return {
    onFocus({ currentTarget }: FocusEvent<HTMLInputElement>): void {
      currentTarget.select()
      // The engine brings a field into view only where it selects the text itself.
      currentTarget.scrollIntoView({ block: 'nearest', inline: 'nearest' })
      selectsOnRelease.current = true
    },
    onInput(): void {
      selectsOnRelease.current = false
    },
    onMouseUp(event: MouseEvent<HTMLInputElement>): void {
      if (!selectsOnRelease.current) return
      selectsOnRelease.current = false
      event.preventDefault()
      event.currentTarget.select()
    },
  }
}
