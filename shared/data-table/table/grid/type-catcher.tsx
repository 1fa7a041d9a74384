import { cn } from '@quendal/design-system/cn'
import { type RefObject, useLayoutEffect, useRef, useState } from 'react'

interface TakenCell {
  readonly cell: Element
  /** Until then its row stays, and whoever saves it is handed it as the person saw it. */
  letGo(): void
}

interface TypeCatcherProps {
  ref: RefObject<HTMLTextAreaElement | null>
  /** The id of what says where the selection is. */
  describedBy: string
  /** The selected cell, in view; nothing where it can't be edited. */
  takeCell(): TakenCell | undefined
  onText(text: string): void
}

const BORDERS_PX = 4

/** Covers the cell, as the editor will that opens with what is written. */
function placeOver(cell: Element, field: HTMLElement): void {
  const around = field.parentElement?.getBoundingClientRect()
  if (!around || !cell.isConnected) return
  const { left, top, width, height } = cell.getBoundingClientRect()
  Object.assign(field.style, {
    left: `${left - around.left}px`,
    top: `${top - around.top}px`,
    width: `${width}px`,
    height: `${height}px`,
    lineHeight: `${height - BORDERS_PX}px`,
  })
}

/**
 * Has the keyboard while a cell is selected. Only a field gets the letters of an input method, which come as whole words
 * and not as keys. While such a word is being written, it shows in the cell, and the method's list of choices opens there.
 */
export function TypeCatcher({ ref, describedBy, takeCell, onText }: TypeCatcherProps) {
  const isComposing = useRef(false)
  const [taken, setTaken] = useState<TakenCell>()
  useLayoutEffect(() => {
    const field = ref.current
    if (!taken || !field) return
    let next: number
    // Rows of others come while a word is written, which would then stand in one of them.
    const follow = () => {
      placeOver(taken.cell, field)
      next = requestAnimationFrame(follow)
    }
    follow()
    return () => {
      cancelAnimationFrame(next)
      field.removeAttribute('style')
      // By then the editor that opens with the word has taken the row itself.
      setTimeout(taken.letGo)
    }
  }, [taken, ref])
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
      className={cn(
        'pointer-events-none resize-none overflow-hidden',
        taken
          ? 'absolute z-3 whitespace-nowrap border-2 border-primary bg-card px-2 py-0 text-[1rem] outline-none'
          : // In view, wherever the table is scrolled: else the first letter would scroll to the field.
            'fixed top-1/2 left-1/2 size-px border-0 p-0 opacity-0',
      )}
      onCompositionStart={() => {
        isComposing.current = true
        setTaken(takeCell())
      }}
      onCompositionEnd={({ currentTarget, data }) => {
        isComposing.current = false
        setTaken(undefined)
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
