import { cn } from '@quendal/design-system/cn'
import { type CSSProperties, type RefObject, useRef, useState } from 'react'

interface TypeCatcherProps {
  ref: RefObject<HTMLTextAreaElement | null>
  /** The id of what says where the selection is. */
  describedBy: string
  /** The selected cell, in view; nothing where it can't be edited. */
  showCell(): Element | null | undefined
  onText(text: string): void
}

const BORDERS_PX = 4

/** Covers the cell, as the editor will that opens with what is written. */
function placeOver(cell: Element, field: Element): CSSProperties | undefined {
  const around = field.parentElement?.getBoundingClientRect()
  const { left, top, width, height } = cell.getBoundingClientRect()
  return (
    around && { left: left - around.left, top: top - around.top, width, height, lineHeight: `${height - BORDERS_PX}px` }
  )
}

/**
 * Has the keyboard while a cell is selected. Only a field gets the letters of an input method, which come as whole words
 * and not as keys. While such a word is being written, it shows in the cell, and the method's list of choices opens there.
 */
export function TypeCatcher({ ref, describedBy, showCell, onText }: TypeCatcherProps) {
  const isComposing = useRef(false)
  const [place, setPlace] = useState<CSSProperties>()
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
      style={place}
      className={cn(
        'pointer-events-none resize-none overflow-hidden',
        place
          ? 'absolute z-3 whitespace-nowrap border-2 border-primary bg-card px-2 py-0 text-[1rem] outline-none'
          : // In view, wherever the table is scrolled: else the first letter would scroll to the field.
            'fixed top-1/2 left-1/2 size-px border-0 p-0 opacity-0',
      )}
      onCompositionStart={({ currentTarget }) => {
        isComposing.current = true
        const cell = showCell()
        setPlace(cell ? placeOver(cell, currentTarget) : undefined)
      }}
      onCompositionEnd={({ currentTarget, data }) => {
        isComposing.current = false
        setPlace(undefined)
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
