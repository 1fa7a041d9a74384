/*
 * Puts a question between choosing a side and answering the selection. Focus moves inside when the
 * sheet appears, and Tab then goes back and forth between its two buttons. The sheet answers
 * nothing itself: it calls `onConfirm` or `onCancel`, and the caller decides when it goes away.
 */
import { AnswerGlyph } from '@quendal/design-system/deck-card/glyphs'
import type { CardChoice } from '@quendal/design-system/deck-rules/records'
import { useEscapeLayer } from '@quendal/design-system/layers'
import { useArrival } from '@quendal/kit/presses/use-arrival'
import { type KeyboardEvent, useId, useLayoutEffect, useRef } from 'react'
import type { SideName } from './props'

interface BatchConfirmSheetProps {
  side: SideName
  tone: string
  destructive: boolean
  answer: CardChoice
  count: number
  sentence: string
  onConfirm(): void
  onCancel(): void
}

/** Asks before a selection is answered. */
export function BatchConfirmSheet(props: BatchConfirmSheetProps) {
  const { side, tone, destructive, answer, count, sentence, onConfirm, onCancel } = props
  const id = useId()
  const cancel = useRef<HTMLButtonElement>(null)
  const confirm = useRef<HTMLButtonElement>(null)
  useArrival()
  useLayoutEffect(() => {
    // A destructive answer starts on Cancel, so that a quick Enter does not confirm it.
    const first = destructive ? cancel : confirm
    first.current?.focus({ preventScroll: true })
  }, [destructive])
  useEscapeLayer(true, (event) => {
    event.preventDefault()
    onCancel()
  })

  function press(event: KeyboardEvent) {
    // Escape is let through untouched, because the escape layer above handles it.
    if (event.key === 'Escape') return
    // Other keys stop here and do not reach React handlers further out. Preventing the default on
    // repeats keeps a held Enter from clicking the button that has just got the focus.
    event.stopPropagation()
    // The key that asked is still down, and has read nothing.
    if (event.repeat) event.preventDefault()
    if (event.key !== 'Tab') return
    event.preventDefault()
    // With two buttons, Tab and Shift+Tab both lead to the other one. From anywhere else the focus
    // goes to the confirm button.
    const next = document.activeElement === confirm.current ? cancel : confirm
    next.current?.focus()
  }

  return (
    <div
      className="orvek-sd-many-sheet"
      role="alertdialog"
      aria-modal
      aria-labelledby={`${id}-title`}
      aria-describedby={`${id}-text`}
      data-from={side}
      data-tone={tone}
      data-variant={destructive ? 'destructive' : undefined}
      onKeyDown={press}
    >
      <div className="orvek-sd-many-sheet-body">
        <AnswerGlyph answer={answer} dir={side} meaning />
        <b id={`${id}-title`}>
          {answer.label} {count}
        </b>
        <p id={`${id}-text`}>{sentence}</p>
        <div className="orvek-sd-words-actions">
          <button ref={cancel} type="button" className="orvek-sd-many-sheet-cancel" onClick={onCancel}>
            Cancel
          </button>
          <button ref={confirm} type="button" className="orvek-sd-many-sheet-confirm" onClick={onConfirm}>
            {answer.label}
          </button>
        </div>
      </div>
    </div>
  )
}
