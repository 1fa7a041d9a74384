import { Field } from '@quendal/design-system/fields'
import { isImeKey } from '@quendal/kit/keys'
import type { KeyboardEvent } from 'react'
import { type ControlValueField, shownText } from '../../block-editors/definition'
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
  const number = Number(text)
  return text.trim() === '' || !Number.isFinite(number) ? undefined : number
}

/** A one-line field that keeps what is typed to itself until Enter, or until it is left. */
export function CellInput({ field, value, onCommit, autoFocus, className, fill }: CellInputProps) {
  const pending = usePendingText(shownText(value), (text) => {
    const typed = field.kind === 'number' ? typedNumber(text) : text
    if (typed !== undefined) onCommit(typed)
  })
  function commit(): void {
    pending.send()
    pending.drop()
  }
  function onKeyDown(event: KeyboardEvent): void {
    if (isImeKey(event)) return
    if (event.key === 'Enter') {
      event.preventDefault()
      commit()
    }
    // With nothing typed the key is for what lies around.
    if (event.key === 'Escape' && pending.isTyped) {
      event.stopPropagation()
      pending.drop()
    }
  }
  const isColor = field.kind === 'color'
  return (
    <Field
      type={field.kind === 'date' || isColor ? field.kind : 'text'}
      inputMode={field.kind === 'number' ? 'decimal' : undefined}
      value={pending.text}
      aria-label={field.label}
      data-control-input={field.key}
      autoFocus={autoFocus}
      swatch={isColor}
      fill={fill && !isColor}
      className={className}
      onChange={(event) => pending.type(event.target.value)}
      onBlur={commit}
      onFocus={autoFocus && !isColor ? (event) => event.target.select() : undefined}
      onKeyDown={onKeyDown}
    />
  )
}
