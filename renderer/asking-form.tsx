import { type ComponentProps, useEffect, useRef } from 'react'
import { AUTH_HEADING_ID } from './pieces/auth-screen'
import { KitLiveRegion } from './pieces/text'

interface AskingFormProps extends Omit<ComponentProps<'form'>, 'onSubmit'> {
  busy: boolean
  /** What is announced while it is busy. */
  busyWords: string
  onSubmit(): void
}

/** A form whose controls are switched off while the desktop process answers. */
export function AskingForm({ busy, busyWords, onSubmit, children, ...props }: AskingFormProps) {
  const form = useRef<HTMLFormElement>(null)
  const submittedFrom = useRef<Element | null>(null)

  // A control that is switched off loses the keyboard. It comes back to the field that is wrong, ready for the
  // correction, else to the one in which it was.
  useEffect(() => {
    const from = submittedFrom.current
    if (busy || !from || !form.current) return
    submittedFrom.current = null
    if (document.activeElement !== document.body && document.activeElement !== from) return
    const wrong = [...form.current.querySelectorAll<HTMLElement>('[aria-invalid]')]
    const field = wrong.find((one) => one === from) ?? wrong[0] ?? (from instanceof HTMLInputElement ? from : null)
    field?.focus()
    // Nobody sees that they add to the old password, and a whole code takes no further digit. A wrong address is corrected
    // where it stands.
    if (field instanceof HTMLInputElement && field.type !== 'email') field.select()
  }, [busy])

  return (
    <form
      ref={form}
      aria-labelledby={AUTH_HEADING_ID}
      // The desktop process judges what was typed; the engine's own check would come first, and say it in other words.
      noValidate
      onSubmit={(event) => {
        event.preventDefault()
        if (busy) return
        submittedFrom.current = document.activeElement
        onSubmit()
      }}
      className="window-no-drag relative mt-1 flex w-full flex-col gap-2.5"
      {...props}
    >
      {children}
      <KitLiveRegion className="sr-only">{busy && busyWords}</KitLiveRegion>
    </form>
  )
}
