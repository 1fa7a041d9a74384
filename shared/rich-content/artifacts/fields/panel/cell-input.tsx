import { cn } from '@quendal/design-system/cn'
import { Textarea } from '@quendal/design-system/control-textarea'
import { Field } from '@quendal/design-system/fields'
import { parseNumberDraft } from '@quendal/design-system/number-input'
import { numberToType } from '@quendal/kit/decimal-sign'
import { isImeKey } from '@quendal/kit/keys'
import { type ChangeEvent, type FocusEvent, type KeyboardEvent, useState } from 'react'
import { type ControlValueField, shownText } from '../../editors/definition'
import { usePendingText } from './pending-text'

export interface CellInputProps {
  field: Pick<ControlValueField, 'key' | 'label'> & { readonly kind: string }
  value: unknown
  onCommit(value: string | number): void
  autoFocus?: boolean
  className?: string
  /** Takes the whole width of its cell. */
  fill?: boolean
}

/** The number that was typed; nothing for a text that is none. */
function typedNumber(text: string): number | undefined {
  const number = parseNumberDraft(text) ?? Number(text)
  return text.trim() === '' || !Number.isFinite(number) ? undefined : number
}

const MAX_HEIGHT_PX = 160

/** A one-line field that keeps what is typed to itself until Enter, or until it is left. */
export function CellInput({ field, value, onCommit, autoFocus, className, fill }: CellInputProps) {
  const start = typeof value === 'number' ? numberToType(value) : shownText(value)
  const pending = usePendingText(start, (text) => {
    const typed = field.kind === 'number' ? typedNumber(text) : text
    if (typed !== undefined) onCommit(typed)
  })
  function commit(): void {
    pending.send()
    pending.drop()
  }
  function onKeyDown(event: KeyboardEvent): void {
    if (isImeKey(event)) return
    if (event.key === 'Enter' && !(isMultiline && event.shiftKey)) {
      event.preventDefault()
      commit()
    }
    // Where there is no other field Tab leads back to this one, which is then never left.
    if (event.key === 'Tab') commit()
    // With nothing typed the key is for what lies around.
    if (event.key === 'Escape' && pending.isTyped) {
      event.stopPropagation()
      pending.drop()
    }
  }
  const isColor = field.kind === 'color'
  // A one-line input would take the line breaks out of such a text. It stays what it is when the last of them goes, since
  // it may have the keyboard.
  const [isMultiline, setMultiline] = useState(false)
  if (!isMultiline && field.kind === 'text' && /[\r\n]/.test(shownText(value))) setMultiline(true)
  const shared = {
    value: pending.text,
    'aria-label': field.label,
    'data-control-input': field.key,
    autoFocus,
    onChange: (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => pending.type(event.target.value),
    onBlur: commit,
    onFocus:
      autoFocus && !isColor
        ? (event: FocusEvent<HTMLInputElement | HTMLTextAreaElement>) => event.target.select()
        : undefined,
    onKeyDown,
  }
  if (isMultiline) {
    return <Textarea {...shared} rows={2} autoGrow maxHeight={MAX_HEIGHT_PX} className={cn('min-w-0', className)} />
  }
  return (
    <Field
      type={field.kind === 'date' || isColor ? field.kind : 'text'}
      inputMode={field.kind === 'number' ? 'decimal' : undefined}
      {...shared}
      swatch={isColor}
      fill={fill && !isColor}
      className={className}
    />
  )
}
