// What the dialogs that ask for text have alike.

import { ErrorActions } from '@quendal/design-system/errors/host-slots'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { errorSentenceOf } from '@quendal/kit/error-sentences'
import { isImeKey } from '@quendal/kit/keys'
import { type FocusEvent, type ReactNode, useEffect, useRef } from 'react'

type TextField = HTMLInputElement | HTMLTextAreaElement

/** The height of the dialogs' buttons. */
export const DIALOG_FIELD_CLASS = 'min-h-9 px-2.5'

export const selectOnFocus = (event: FocusEvent<TextField>): void => event.currentTarget.select()

export function focusAndSelect(field: TextField | null | undefined): void {
  focusInPlace(field)
  field?.select()
}

/** An `onOpenAutoFocus` that puts the keyboard into the first field, not on the close button before it. */
export function focusFirstField(event: Event): void {
  const field =
    event.target instanceof Element &&
    event.target.querySelector<TextField>(':is(input:not([type="hidden"]), textarea):enabled')
  if (!field) return
  event.preventDefault()
  focusAndSelect(field)
}

/** A refusal as the person reads it, and `otherwise` where it says nothing to them. The console gets it as it is. */
export function refusalSentence(refusal: unknown, otherwise: string): string {
  console.error('[dialog] what was entered was refused', refusal)
  return errorSentenceOf(refusal) ?? otherwise
}

/** Answers a function that marks the present opening; the mark says later whether that opening still lasts. */
export function useOpeningMark(open: boolean): () => () => boolean {
  const count = useRef(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of `open` ends an opening, as does leaving the page.
  useEffect(() => () => void count.current++, [open])
  return () => {
    const marked = count.current
    return () => marked === count.current
  }
}

/** A field that is switched off loses the keyboard. This reference gets it back with the refusal. */
export function useFocusOnRefusal<Field extends TextField>(error: string | undefined, locked: boolean) {
  const field = useRef<Field>(null)
  useEffect(() => {
    if (error && !locked) focusInPlace(field.current)
  }, [error, locked])
  return field
}

export function DialogForm({ id, onSubmit, children }: { id?: string; onSubmit(): void; children: ReactNode }) {
  return (
    <form
      id={id}
      noValidate
      className="flex flex-col gap-2"
      onKeyDown={(event) =>
        event.key === 'Enter' && event.target instanceof HTMLInputElement && isImeKey(event) && event.preventDefault()
      }
      onSubmit={(event) => {
        event.preventDefault()
        // React would hand it on to a form around the dialog's owner.
        event.stopPropagation()
        onSubmit()
      }}
    >
      {children}
      {/* Enter needs a submit button that is never off: it must be able to ask why nothing can be sent. */}
      <button type="submit" tabIndex={-1} aria-hidden className="sr-only" />
    </form>
  )
}

interface ErrorLineProps {
  id: string
  error: string
  operation: string
  origin: string
}

export function ErrorLine({ id, error, operation, origin }: ErrorLineProps) {
  return (
    <div id={id} role="alert" className="wrap-anywhere text-callout text-destructive-ink">
      {error}
      <ErrorActions message={error} operation={operation} source="inline" origin={origin} />
    </div>
  )
}
