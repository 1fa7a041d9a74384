import { type RefObject, useRef } from 'react'

interface TypeCatcherProps {
  ref: RefObject<HTMLTextAreaElement | null>
  /** The id of what says where the selection is. */
  describedBy: string
  onText(text: string): void
}

/**
 * Has the keyboard while a cell is selected. Only a field gets the letters of an input method, which come as whole words
 * and not as keys.
 */
export function TypeCatcher({ ref, describedBy, onText }: TypeCatcherProps) {
  const isComposing = useRef(false)
  const take = (field: HTMLTextAreaElement, text = field.value) => {
    field.value = ''
    if (text.trim()) onText(text)
  }
  return (
    <textarea
      ref={ref}
      rows={1}
      tabIndex={-1}
      data-orvek-type-catcher=""
      aria-label="Type to edit the selected cell"
      aria-describedby={describedBy}
      inputMode="none"
      autoComplete="off"
      autoCorrect="off"
      autoCapitalize="off"
      spellCheck={false}
      // In view, wherever the table is scrolled: else the first letter would scroll to the field.
      className="pointer-events-none fixed top-1/2 left-1/2 size-px resize-none overflow-hidden border-0 p-0 opacity-0"
      onCompositionStart={() => {
        isComposing.current = true
      }}
      onCompositionEnd={({ currentTarget, data }) => {
        isComposing.current = false
        take(currentTarget, data || currentTarget.value)
      }}
      onInput={({ currentTarget, nativeEvent }) => {
        const { inputType } = nativeEvent as InputEvent
        if (inputType === 'insertFromPaste' || inputType === 'insertFromDrop') currentTarget.value = ''
        else if (!isComposing.current) take(currentTarget)
      }}
    />
  )
}
