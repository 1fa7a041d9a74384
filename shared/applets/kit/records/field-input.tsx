import { rowKeys } from '@quendal/data/query'
import { Checkbox } from '@quendal/design-system/checkbox'
import { Input } from '@quendal/design-system/control-input'
import { Select } from '@quendal/design-system/control-select'
import { DateField, type DateFieldProps } from '@quendal/design-system/date-field'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { useOwnZone } from '@quendal/design-system/relative-time'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { displayTimeZone } from '@quendal/kit/format-time'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { notifyManager } from '@tanstack/react-query'
import { useEffect, useId, useState } from 'react'
import type { AppletColumn } from '../../contract'
import { calendarDay } from '../days'
import { useFrame } from '../frame/context'
import { useAliasSource } from '../rows/use-rows'
import { useColumns } from '../rows/use-sources'
import { PlainWritingBox } from '../writing-box/plain-writing-box'
import { ColumnNumberInput } from './column-number-input'
import { inputKindOf } from './column-types'
import { LinkPicker } from './link-picker'
import { shownMoment, storedMoment } from './moments'
import { RefusalBeneath } from './refusal-beneath'
import { itemsOf, valueText } from './value-text'

interface FieldInputProps {
  /** The alias of the source. */
  readonly source: string
  /** The key of the column. */
  readonly field: string
  readonly value: unknown
  readonly onValueChange: (value: unknown) => void
  /** Names the input. The column's own label when absent. */
  readonly label?: string
  readonly placeholder?: string
  readonly disabled?: boolean
}

const plainColumn = (key: string): AppletColumn => ({
  ...{ key, label: key, type: 'text', origin: 'custom' },
  ...{ required: false, multi: false, readOnly: false },
})

/**
 * Types in one field of a row. It remembers nothing: forms for different rows have the same fields, and a text must
 * never reach the next row.
 */
export function FieldInput({ source, field, ...props }: FieldInputProps) {
  const { columns, status } = useColumns(source)
  // Any other field would take in letters that its column cannot hold.
  if (status === 'loading') return <Skeleton shape="control" />
  const column = columns.find(({ key }) => key === field) ?? plainColumn(field)
  const disabled = props.disabled || status === 'error' || column.readOnly
  return <ColumnInput {...props} {...{ source, column, disabled }} label={props.label ?? column.label} />
}

interface ColumnInputProps extends Omit<FieldInputProps, 'field' | 'label'> {
  readonly column: AppletColumn
  readonly label: string
}

function ColumnInput(props: ColumnInputProps) {
  const { column, value, onValueChange, label, placeholder, disabled } = props
  const ownZone = useOwnZone()
  // By the clocks of one zone a time is shown, and what is typed there is read. The computer may travel in between.
  const zone = displayTimeZone() ?? ownZone
  const { required, linksToSource } = column
  switch (inputKindOf(column)) {
    case 'link':
    case 'links':
      if (!linksToSource) return <span className="wrap-anywhere">{valueText(value, column) || '—'}</span>
      return (
        <LinkPicker
          {...{ value, onValueChange, column, placeholder, disabled }}
          name={label}
          source={linksToSource}
          multi={column.multi}
        />
      )
    case 'date':
      return (
        <DateInput
          aria-label={label}
          value={calendarDay(value)}
          onValueChange={(day) => onValueChange(day || null)}
          disabled={disabled}
        />
      )
    case 'datetime':
      return (
        <DateInput
          mode="datetime"
          aria-label={label}
          value={shownMoment(value, zone)}
          onValueChange={(shown) => onValueChange(storedMoment(shown || null, zone))}
          disabled={disabled}
        />
      )
    case 'choice':
      return <ChoiceInput {...props} />
    case 'choices':
      return <ChoicesInput {...props} />
    case 'number':
      return <ColumnNumberInput {...{ column, label, value, onValueChange, placeholder, disabled }} />
    case 'boolean':
      return (
        <Checkbox
          aria-label={label}
          checked={value === true}
          onCheckedChange={(isOn) => onValueChange(isOn === true)}
          disabled={disabled}
        />
      )
    case 'long_text':
      return <PlainWritingBox {...{ onValueChange, label, placeholder, disabled }} value={stringOrEmpty(value)} />
    case 'text':
      return (
        <Input
          aria-label={label}
          placeholder={placeholder}
          required={required}
          value={cellText(value)}
          onChange={({ target }) => onValueChange(target.value)}
          disabled={disabled}
        />
      )
  }
}

function DateInput(props: DateFieldProps) {
  const [refusal, setRefusal] = useState<string | null>(null)
  const id = useId()
  return (
    <RefusalBeneath {...{ id, refusal }}>
      <DateField
        {...props}
        className="w-full"
        aria-describedby={refusal ? id : undefined}
        onInvalidChange={setRefusal}
      />
    </RefusalBeneath>
  )
}

interface FirstChoiceProps {
  source: string
  onTake: () => void
}

/**
 * Stands in a field that needs a choice for as long as it has none, and takes the first one. A row of the source that is still on
 * its way may bring it: an applet that saves each change at once would write the first choice over the row's own.
 */
function FirstChoice({ source: alias, onTake }: FirstChoiceProps) {
  const cache = useFrame().queryClient.getQueryCache()
  const source = useAliasSource(alias)
  const latest = useLatestRef(onTake)
  const [mayCome, setMayCome] = useState(true)
  useEffect(() => {
    const reads = [rowKeys.rowPrefix(source), rowKeys.rowsPrefix(source)]
    // Put off until those around the field have begun to read, and show what has come.
    const look = notifyManager.batchCalls(() => {
      const shown = reads.flatMap((queryKey) => cache.findAll({ queryKey, type: 'active' }))
      setMayCome(shown.some(({ state }) => state.data === undefined))
    })
    look()
    return cache.subscribe(look)
  }, [cache, source])
  useEffect(() => {
    if (!mayCome) latest.current()
  }, [mayCome, latest])
  return null
}

const NO_CHOICE = ''

function ChoiceInput({ source, column, value, onValueChange, label, placeholder, disabled }: ColumnInputProps) {
  const { formerChoices = [], required } = column
  const chosen = stringOrEmpty(value)
  const choices = [...(column.choices ?? []), ...formerChoices.filter((choice) => choice.value === chosen)]
  const first = choices[0]?.value
  const takesFirst = required && !chosen && !disabled && first !== undefined
  const noChoice = { value: NO_CHOICE, label: placeholder ?? `Choose ${label}` }
  return (
    <>
      {takesFirst && <FirstChoice key={first} source={source} onTake={() => onValueChange(first)} />}
      <Select
        className="w-full"
        aria-label={label}
        value={chosen}
        onValueChange={(next) => onValueChange(next || null)}
        options={required && chosen ? choices : [noChoice, ...choices]}
        disabled={disabled}
      />
    </>
  )
}

function ChoicesInput({ column, value, onValueChange, label, disabled }: ColumnInputProps) {
  const chosen = itemsOf(value)
  return (
    <fieldset aria-label={label} disabled={disabled} className="flex min-w-0 flex-wrap gap-x-4 gap-y-1.5">
      {column.choices?.map((choice) => (
        // biome-ignore lint/a11y/noLabelWithoutControl: the checkbox is a control.
        <label key={choice.value} className="flex min-w-0 items-center gap-2">
          <Checkbox
            checked={chosen.includes(choice.value)}
            disabled={disabled}
            onCheckedChange={(isOn) =>
              onValueChange(isOn ? [...chosen, choice.value] : chosen.filter((one) => one !== choice.value))
            }
          />
          <span className="wrap-anywhere min-w-0">{choice.label}</span>
        </label>
      ))}
    </fieldset>
  )
}
