import { Button } from '@quendal/design-system/button'
import { Input } from '@quendal/design-system/control-input'
import { DialogFooter } from '@quendal/design-system/dialog'
import { Label } from '@quendal/design-system/fields/label'
import { sayItFailed } from '@quendal/design-system/press/answer'
import { BusyGlyph } from '@quendal/design-system/press/busy-glyph'
import { EnvelopeClosedIcon15 } from '@quendal/icons/icons-15'
import { useState } from 'react'
import { DialogFrame } from './dialog-frame'
import {
  DIALOG_FIELD_CLASS,
  DialogForm,
  ErrorLine,
  focusFirstField,
  refusalSentence,
  useFocusOnRefusal,
  useOpeningMark,
} from './form-parts'

const FIELD_ID = 'email-input-dialog-email'
const FORM_ID = 'email-input-dialog-form'
const ERROR_ID = 'email-input-dialog-error'
const EXAMPLE = 'name@example.com'

const isFullAddress = (address: string) =>
  /^[^\s@]+@[^\s@]+$/.test(address) && address.slice(address.indexOf('@') + 2, -1).includes('.')

export interface EmailInputDialogProps {
  isOpen: boolean
  onClose(): void
  /** A throw or a refusal is shown as the error. */
  onSubmit(address: string): unknown
  title?: string
  description?: string
  submitLabel?: string
}

interface Form {
  readonly open: boolean
  readonly typed: string
  readonly sending?: boolean
  readonly error?: string
}

export function EmailInputDialog({
  isOpen,
  onClose,
  onSubmit,
  title = 'Email to yourself',
  description = 'Enter your email address to receive the content.',
  submitLabel = 'Send Email',
}: EmailInputDialogProps) {
  const [form, setForm] = useState<Form>({ open: isOpen, typed: '' })
  if (form.open !== isOpen) setForm({ open: isOpen, typed: '' })
  const { typed, sending = false, error } = form
  const show = (next: Partial<Form>) => setForm({ open: isOpen, typed, ...next })
  const markOpening = useOpeningMark(isOpen)
  const field = useFocusOnRefusal<HTMLInputElement>(error, sending)
  const address = typed.trim()

  function clearAndClose() {
    show({ typed: '' })
    onClose()
  }

  async function submit() {
    if (sending) return
    if (!isFullAddress(address))
      return show({ error: address ? 'Please enter a valid email address' : 'Email is required' })
    const stillLasts = markOpening()
    show({ sending: true })
    try {
      await onSubmit(address)
      if (stillLasts()) clearAndClose()
    } catch (refusal) {
      if (stillLasts()) show({ error: refusalSentence(refusal, 'Failed to send email') })
      else sayItFailed(refusal)
    }
  }

  return (
    <DialogFrame
      size="sm"
      open={isOpen}
      onCloseRequest={() => sending || clearAndClose()}
      title={title}
      icon={<EnvelopeClosedIcon15 aria-hidden />}
      description={description}
      onOpenAutoFocus={focusFirstField}
    >
      <DialogForm id={FORM_ID} onSubmit={submit}>
        <Label htmlFor={FIELD_ID}>Email address</Label>
        <Input
          ref={field}
          id={FIELD_ID}
          type="email"
          autoComplete="email"
          className={DIALOG_FIELD_CLASS}
          placeholder={EXAMPLE}
          value={typed}
          disabled={sending}
          aria-invalid={error ? true : undefined}
          aria-describedby={error && ERROR_ID}
          onChange={(event) => show({ typed: event.target.value })}
        />
        {/* Room is kept, so that the buttons stay where they are when a line comes. */}
        <div className="-mb-3 min-h-4.5">
          {error ? (
            <ErrorLine
              id={ERROR_ID}
              error={error}
              operation="Email this content"
              origin="design-system/EmailInputDialog"
            />
          ) : (
            address &&
            !isFullAddress(address) && (
              <p data-email-hint="" className="text-callout text-muted-foreground">
                Not a full address yet, like {EXAMPLE}
              </p>
            )
          )}
        </div>
      </DialogForm>
      <DialogFooter>
        <Button type="button" variant="outline" disabled={sending} onClick={clearAndClose}>
          Cancel
        </Button>
        <Button type="submit" form={FORM_ID} variant="primary" disabled={sending || !address}>
          {sending ? <BusyGlyph /> : <EnvelopeClosedIcon15 aria-hidden />}
          {sending ? 'Sending...' : submitLabel}
        </Button>
      </DialogFooter>
    </DialogFrame>
  )
}
