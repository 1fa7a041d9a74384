import { numberToTypeFor, typedCell } from '@quendal/data-table/rules/paste/typed-cell'
import { Input } from '@quendal/design-system/control-input'
import { numberByKey } from '@quendal/design-system/number-input'
import { readNumber } from '@quendal/design-system/value-formats'
import { isImeKey } from '@quendal/kit/keys'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { type KeyboardEvent, useEffect, useId, useRef, useState } from 'react'
import type { AppletColumn } from '../../contract'
import { RefusalBeneath } from './refusal-beneath'

interface ColumnNumberInputProps {
  readonly column: AppletColumn
  readonly label: string
  readonly value: unknown
  readonly onValueChange: (value: number | null) => void
  readonly placeholder?: string | undefined
  readonly disabled?: boolean | undefined
}

interface Draft {
  readonly text: string
  /** The value before it, and then all that it has meant while it was typed. */
  readonly meant: readonly (number | null)[]
  /** The person has gone on, and is told what is wrong with it. */
  readonly isLeft?: boolean
}

/**
 * Types a number of a column by the rules that hold in the cells of tables. An amount in another currency is refused there,
 * and stays in the field as it was typed.
 */
export function ColumnNumberInput(props: ColumnNumberInputProps) {
  const { column, label, value, onValueChange, placeholder, disabled } = props
  const number = readNumber(value)
  const [typed, setTyped] = useState<Draft>()
  // A value from elsewhere takes the place of what is being typed.
  const draft = typed?.meant.includes(number) ? typed : undefined
  const input = useRef<HTMLInputElement>(null)
  const [unitId, refusalId] = [useId(), useId()]

  const read = (text: string) =>
    typedCell({ id: column.key, header: label, label, editable: 'number', format: column.format }, {}, text)
  const tell = (next: number | null) => next !== number && onValueChange(next)

  const cell = draft && read(draft.text)
  const problem = cell && 'refusal' in cell ? cell.refusal : undefined
  const refusal = draft?.isLeft ? problem : undefined
  // Else a form would be sent, and say so, without what stands in the field.
  useEffect(() => input.current?.setCustomValidity(problem ?? ''), [problem])

  function type(text: string): void {
    const meant = draft?.meant ?? [number]
    const next = read(text)
    const [before = null] = meant
    // Of "99 US$", the 99 must not stay behind.
    const now = 'value' in next ? readNumber(next.value) : before
    setTyped({ text, meant: [...meant, now] })
    tell(now)
  }
  const leave = () => setTyped(problem === undefined ? undefined : draft && { ...draft, isLeft: true })

  function handleKey(event: KeyboardEvent): void {
    if (isImeKey(event)) return
    if (event.key === 'Enter') leave()
    const next = numberByKey(event, number ?? 0)
    if (next === undefined) return
    event.preventDefault()
    setTyped(undefined)
    tell(next)
  }

  const unit = column.format?.id === 'currency' ? stringOrEmpty(column.format.options?.currency) : ''
  const shown = number === null ? '' : numberToTypeFor(number, read)
  return (
    <RefusalBeneath id={refusalId} refusal={refusal}>
      <div className="relative">
        <Input
          ref={input}
          inputMode="decimal"
          autoComplete="off"
          spellCheck={false}
          aria-label={label}
          aria-describedby={[unit && unitId, refusal && refusalId].filter(Boolean).join(' ') || undefined}
          aria-invalid={refusal !== undefined || undefined}
          className={unit && 'pe-12'}
          placeholder={placeholder}
          required={column.required}
          disabled={disabled}
          // Amounts have two decimals or none.
          value={draft?.text ?? (unit ? shown.replace(/[.,]\d$/, '$&0') : shown)}
          onChange={({ target }) => type(target.value)}
          onKeyDown={handleKey}
          onBlur={leave}
          onInvalid={leave}
        />
        {unit && (
          <span
            id={unitId}
            className="pointer-events-none absolute end-2 top-1/2 -translate-y-1/2 text-footnote text-muted-foreground"
          >
            {unit}
          </span>
        )}
      </div>
    </RefusalBeneath>
  )
}
