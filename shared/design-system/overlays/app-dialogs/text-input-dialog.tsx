import { Button } from '@quendal/design-system/button'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Input } from '@quendal/design-system/control-input'
import { type DialogContentProps, DialogFooter } from '@quendal/design-system/dialog'
import {
  Drawer,
  DrawerBody,
  DrawerContent,
  DrawerDescription,
  DrawerFooter,
  DrawerHeader,
  DrawerTitle,
} from '@quendal/design-system/drawer'
import { Label } from '@quendal/design-system/fields/label'
import { latestPress } from '@quendal/design-system/focus/press-record'
import { useChosenAtOpening } from '@quendal/design-system/layers/use-chosen-at-opening'
import { BusyGlyph } from '@quendal/design-system/press/busy-glyph'
import { useWritingBox } from '@quendal/design-system/writing-box'
import { useIsMobile } from '@quendal/kit/media-query'
import { type ChangeEvent, type ReactNode, useEffect, useId, useRef } from 'react'
import { DialogFrame } from './dialog-frame'
import {
  DIALOG_FIELD_CLASS,
  DialogForm,
  ErrorLine,
  focusFirstField,
  selectOnFocus,
  useFocusOnRefusal,
} from './form-parts'
import { type TextInputRules, useTextInput } from './use-text-input'

const ERROR_ID = 'text-input-dialog-error'

export interface TextInputDialogProps extends TextInputRules {
  onOpenChange(open: boolean): void
  title: ReactNode
  description?: ReactNode
  placeholder?: string
  multiline?: boolean
  rows?: number
  confirmLabel?: ReactNode
  cancelLabel?: ReactNode
  /** The caption and the name of the one-line field. */
  label?: string
  /** Under the main field. */
  extra?: ReactNode
  confirmDisabledReason?: ReactNode
  /** A hint, while the field is empty and may not be. */
  needs?: ReactNode
}

function Fields({ form, ...props }: TextInputDialogProps & { form: ReturnType<typeof useTextInput> }) {
  const { title, label, leadingField, multiline, rows = 5 } = props
  const { values, error, locked } = form
  const WritingBox = useWritingBox()
  const id = useId()
  const hint = props.confirmDisabled ? props.confirmDisabledReason : form.lacksValue && props.needs
  const main = {
    ref: useFocusOnRefusal<HTMLInputElement & HTMLTextAreaElement>(error, locked),
    id,
    value: values.main,
    placeholder: props.placeholder,
    disabled: locked,
    'aria-label': label ?? (typeof title === 'string' ? title : undefined),
    ...(error && { 'aria-invalid': true, 'aria-describedby': ERROR_ID }),
    onFocus: selectOnFocus,
    onChange: (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => form.typeMain(event.target.value),
  }
  const caption = (text: string, fieldId: string) => (
    <Label htmlFor={fieldId} size="sm" tone="muted" className="-mb-0.5">
      {text}
    </Label>
  )

  return (
    <DialogForm onSubmit={form.confirm}>
      {leadingField && (
        <>
          {caption(leadingField.label, `${id}-leading`)}
          <Input
            id={`${id}-leading`}
            className={cn(DIALOG_FIELD_CLASS, 'mb-1')}
            aria-label={leadingField.label}
            placeholder={leadingField.placeholder}
            value={values.leading}
            disabled={locked}
            onChange={(event) => form.typeLeading(event.target.value)}
          />
        </>
      )}
      {label && !multiline && caption(label, id)}
      {multiline ? (
        <WritingBox
          {...main}
          rows={rows}
          className={cn('min-h-32 resize-y text-base', error && 'border-destructive')}
        />
      ) : (
        <Input {...main} className={DIALOG_FIELD_CLASS} />
      )}
      {props.extra}
      {/* Room is kept, so that the buttons stay where they are when a line comes. */}
      <div className="min-h-4.5">
        {error && (
          <ErrorLine id={ERROR_ID} error={error} operation="Enter a value" origin="design-system/TextInputDialog" />
        )}
        {!error && !locked && isGiven(hint) && <p className="text-callout text-muted-foreground">{hint}</p>}
      </div>
    </DialogForm>
  )
}

/** An `onPointerDownOutside` by which a second press on the button that opened the dialog leaves it open. */
function useOpenerGuard(open: boolean): DialogContentProps['onPointerDownOutside'] {
  const opener = useRef<HTMLElement>(undefined)
  useEffect(() => {
    if (open) opener.current = latestPress()?.element
  }, [open])
  // By its place: under a modal dialog the press lands on the scrim.
  return (event) => {
    const { clientX: x, clientY: y } = event.detail.originalEvent
    const box = opener.current?.getBoundingClientRect()
    if (!box?.width || !box.height || (x === 0 && y === 0)) return
    if (x >= box.left && x <= box.right && y >= box.top && y <= box.bottom) event.preventDefault()
  }
}

/** Asks for one text, and stays open while its owner's answer is pending. On a phone it is a drawer. */
export function TextInputDialog(props: TextInputDialogProps) {
  const { open, onOpenChange, title, description, confirmLabel = 'Confirm', cancelLabel = 'Cancel' } = props
  const form = useTextInput(props)
  const asDrawer = useChosenAtOpening(open, useIsMobile())
  const guardOpener = useOpenerGuard(open)

  const fields = <Fields {...props} form={form} />
  const buttons = (
    <>
      <Button type="button" variant="outline" disabled={form.locked} onClick={() => onOpenChange(false)}>
        {cancelLabel}
      </Button>
      <Button type="button" disabled={form.locked || props.confirmDisabled || form.lacksValue} onClick={form.confirm}>
        {form.locked && <BusyGlyph className="orvek-button-phase" />}
        {confirmLabel}
      </Button>
    </>
  )

  if (asDrawer) {
    return (
      <Drawer fit open={open} onOpenChange={onOpenChange}>
        <DrawerContent onOpenAutoFocus={focusFirstField}>
          <DrawerHeader bottom="xs">
            <DrawerTitle>{title}</DrawerTitle>
            {isGiven(description) && <DrawerDescription>{description}</DrawerDescription>}
          </DrawerHeader>
          <DrawerBody className="flex-auto px-4 pt-2">{fields}</DrawerBody>
          <DrawerFooter className="flex-row flex-wrap justify-end pt-1">{buttons}</DrawerFooter>
        </DrawerContent>
      </Drawer>
    )
  }
  return (
    <DialogFrame
      className="sm:max-w-md"
      open={open}
      onCloseRequest={() => onOpenChange(false)}
      title={title}
      description={description}
      onOpenAutoFocus={focusFirstField}
      onPointerDownOutside={guardOpener}
    >
      <div className="-mb-4">{fields}</div>
      <DialogFooter>{buttons}</DialogFooter>
    </DialogFrame>
  )
}
