// A dialog of the deck's own, drawn inside it: words, questions, lists. It stands on the escape stack.
import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { useEscapeLayer } from '@quendal/design-system/layers'
import { isSecondHalf } from '@quendal/kit/presses/double-press'
import { useArrival } from '@quendal/kit/presses/use-arrival'
import { FocusScope } from 'radix-ui/internal'
import { type KeyboardEvent, type PointerEvent, type ReactNode, useRef, useState } from 'react'

interface DeckBoxProps {
  role?: 'dialog' | 'alertdialog'
  /** The accessible name; a title inside the box may give it instead. */
  label?: string
  labelledBy?: string
  describedBy?: string
  testId: string
  className?: string
  panelClassName?: string
  tone?: string
  /** Escape, and a press beside the panel when `closesBeside`. */
  onClose(): void
  closesBeside?: boolean
  /** What has the keyboard first. */
  focusFirst?(panel: HTMLElement): HTMLElement | null | undefined
  onKeyDown?(event: KeyboardEvent): void
  children: ReactNode
}

export function DeckBox(props: DeckBoxProps) {
  const { role = 'dialog', label, testId, className = '', panelClassName = '', tone, onClose } = props
  const panel = useRef<HTMLDivElement>(null)
  const [focusedBefore] = useState(focusedElement)
  useEscapeLayer(true, (event) => {
    event.preventDefault()
    onClose()
  })

  useArrival()

  function pressBeside(event: PointerEvent) {
    // The second half of the double press that has opened the box is not meant for it.
    const isBeside = event.target === event.currentTarget && !isSecondHalf(event)
    if (props.closesBeside && isBeside) onClose()
  }

  function focusFirst(event: Event) {
    event.preventDefault()
    const first = panel.current && props.focusFirst?.(panel.current)
    ;(first ?? panel.current)?.focus({ preventScroll: true })
  }

  function returnFocus(event: Event) {
    event.preventDefault()
    if (focusedBefore?.isConnected && !focusedElement()) focusInPlace(focusedBefore)
  }

  return (
    <div
      className={`orvek-sd-chooser ${className}`}
      data-testid={testId}
      data-sd-noswipe=""
      onPointerDown={pressBeside}
    >
      <FocusScope.Root asChild trapped loop onMountAutoFocus={focusFirst} onUnmountAutoFocus={returnFocus}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useAriaPropsSupportedByRole: a dialog either way. */}
        <div
          ref={panel}
          className={`orvek-sd-chooser-panel ${panelClassName}`}
          role={role}
          aria-modal
          aria-label={label}
          aria-labelledby={props.labelledBy}
          aria-describedby={props.describedBy}
          data-tone={tone}
          tabIndex={-1}
          onKeyDown={props.onKeyDown}
        >
          {props.children}
        </div>
      </FocusScope.Root>
    </div>
  )
}
