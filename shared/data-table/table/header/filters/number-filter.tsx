import type { NumberFilterOp } from '@quendal/data-table/rules/filters/column-filter'
import {
  isNoNumber,
  type NumberFields,
  numberFieldsOf,
  numberFilterOf,
} from '@quendal/data-table/rules/filters/edit-filters'
import { Button } from '@quendal/design-system/control-button'
import { Field } from '@quendal/design-system/fields/field'
import { numberToType } from '@quendal/kit/decimal-sign'
import { isImeKey } from '@quendal/kit/keys'
import { useEffect, useId, useRef, useState } from 'react'
import { EditorSection, ToggleRow } from './editor-parts'
import type { FilterEditorProps } from './editor-props'

const COMPARISONS: readonly { readonly op: NumberFilterOp; readonly label: string; readonly name: string }[] = [
  { op: 'eq', label: '=', name: 'Equals' },
  { op: 'ne', label: '≠', name: 'Does not equal' },
  { op: 'lt', label: '<', name: 'Less than' },
  { op: 'gt', label: '>', name: 'Greater than' },
  { op: 'between', label: 'Between', name: 'Between' },
  { op: 'empty', label: 'Empty', name: 'Is empty' },
  { op: 'not_empty', label: 'Not empty', name: 'Is not empty' },
]

/** After the last key. */
const APPLY_MS = 600

const fieldsOf = ({ op }: NumberFields) => {
  if (op === 'empty' || op === 'not_empty') return []
  if (op !== 'between') {
    const name = COMPARISONS.find((comparison) => comparison.op === op)?.name ?? op
    return [{ part: 'low', placeholder: 'number', name }] as const
  }
  return [
    { part: 'low', placeholder: 'min', name: 'At least' },
    { part: 'high', placeholder: 'max', name: 'At most' },
  ] as const
}

export function NumberFilter({ value, onChange, unit }: Pick<FilterEditorProps, 'value' | 'onChange' | 'unit'>) {
  const [fields, setFields] = useState(() => numberFieldsOf(value))
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  const applied = useRef(fields)
  /** The texts that were applied: what is still being typed may yet become a number. */
  const [judged, setJudged] = useState(fields)
  const refusalId = useId()
  const unread = fieldsOf(fields)
    .map(({ part }) => part)
    .filter((part) => fields[part] === judged[part] && isNoNumber(fields[part], unit))
  const apply = (next: NumberFields) => {
    clearTimeout(timer.current)
    if (next === applied.current) return
    applied.current = next
    setJudged(next)
    onChange(numberFilterOf(next, unit))
  }
  // What is applied later is what stands there then.
  const latestApply = useRef(apply)
  useEffect(() => {
    latestApply.current = apply
  })
  const type = (next: NumberFields) => {
    setFields(next)
    clearTimeout(timer.current)
    timer.current = setTimeout(() => latestApply.current(next), APPLY_MS)
  }
  const isSet =
    value?.kind === 'number' &&
    (value.op === 'empty' || value.op === 'not_empty' || value.min !== undefined || value.max !== undefined)
  const clear = () => {
    const emptied = { ...fields, low: '', high: '' }
    clearTimeout(timer.current)
    applied.current = emptied
    setFields(emptied)
    onChange(undefined)
  }
  return (
    <div data-orvek-number-filter="">
      <EditorSection heading="Number" onClear={isSet ? clear : undefined}>
        <ToggleRow aria-label="Compare">
          {COMPARISONS.map(({ op, label, name }) => (
            <Button
              key={op}
              size="sm"
              variant="quiet"
              pressed={fields.op === op}
              aria-label={name}
              title={name}
              data-orvek-number-op={op}
              onClick={() => {
                const next = { ...fields, op }
                setFields(next)
                apply(next)
              }}
            >
              {label}
            </Button>
          ))}
        </ToggleRow>
        <div className="flex gap-1.5">
          {fieldsOf(fields).map(({ part, placeholder, name }) => (
            <Field
              key={part}
              fill
              inputMode="decimal"
              data-orvek-filter-autofocus={part === 'low' ? '' : undefined}
              placeholder={placeholder}
              aria-label={name}
              mark={unread.includes(part) ? 'invalid' : undefined}
              aria-invalid={unread.includes(part) || undefined}
              aria-describedby={unread.includes(part) ? refusalId : undefined}
              value={fields[part]}
              onChange={({ target }) => type({ ...fields, [part]: target.value })}
              onBlur={() => apply(fields)}
              onKeyDown={(event) => {
                if (event.key === 'Enter' && !isImeKey(event)) apply(fields)
              }}
            />
          ))}
        </div>
        {/* Its line is kept, so that nothing below moves away from a press. */}
        <p id={refusalId} role="alert" className="min-h-4 px-1 text-footnote text-warning-ink">
          {unread.length > 0 && `Not a number. Write it like ${numberToType(1250.5)}.`}
        </p>
      </EditorSection>
    </div>
  )
}
