import { isNoNumber } from '@quendal/data-table/rules/filters/edit-filters'
import {
  keptNumberText,
  type LayerField,
  numberToKeep,
  operatorsOf,
  withField,
  withOperator,
} from '@quendal/data-table/rules/filters/edit-layers'
import type { FilterLayer } from '@quendal/data-table/rules/filters/filter-layer'
import { OPERATOR_RULES } from '@quendal/data-table/rules/filters/layers'
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { Select } from '@quendal/design-system/control-select'
import { useNextFocus } from '@quendal/design-system/next-focus'
import type { RowDrag } from '@quendal/design-system/reorder-list/use-row-drag'
import { GripVerticalGlyph, XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { type PointerEvent, useRef, useState } from 'react'

interface FilterLayerRowProps {
  index: number
  layer: FilterLayer
  fields: readonly LayerField[]
  /** The row follows the pointer. */
  drag: RowDrag | undefined
  onChange(layer: FilterLayer): void
  onRemove(): void
  onHandlePress(event: PointerEvent, id: string): void
  /** One place up or down. */
  onMove(step: -1 | 1): void
}

/** One question about the rows: a field, how to compare it, and with what. */
export function FilterLayerRow(props: FilterLayerRowProps) {
  const { index, layer, fields, drag, onChange, onRemove, onHandlePress, onMove } = props
  const row = useRef<HTMLLIElement>(null)
  useNextFocus(row, '[data-reorder-row]')
  const place = index + 1
  // One that is no longer offered stays in the layer until the person picks another.
  const field = fields.find(({ id }) => id === layer.field) ?? fields[0]
  if (!field) return null
  const operators = operatorsOf(field).map((operator) => ({ value: operator, label: OPERATOR_RULES[operator].label }))
  return (
    <li
      ref={row}
      data-reorder-row={layer.id}
      data-dragging={flag(drag)}
      style={drag && { transform: `translateY(${drag.dy}px)` }}
      className={cn(
        'relative flex min-w-0 items-start gap-1 rounded-md border bg-popover p-1.5',
        drag && 'z-1 border-primary border-dashed',
      )}
    >
      <Button
        variant="quiet"
        size="sm"
        icon={<GripVerticalGlyph />}
        aria-label={`Move filter layer ${place}. Use arrow keys or drag.`}
        title="Drag to reorder; arrow keys also work"
        data-reorder-handle=""
        className="cursor-grab touch-none"
        onPointerDown={(event) => onHandlePress(event, layer.id)}
        onKeyDown={(event) => {
          if (isImeKey(event) || (event.key !== 'ArrowUp' && event.key !== 'ArrowDown')) return
          event.preventDefault()
          onMove(event.key === 'ArrowUp' ? -1 : 1)
        }}
      />
      <div className="grid min-w-0 flex-1 grid-cols-1 gap-1 sm:grid-cols-[minmax(0,1fr)_minmax(0,1fr)_minmax(0,1.4fr)]">
        <Select
          aria-label={`Filter layer ${place} field`}
          value={field.id}
          options={fields.map(({ id, label }) => ({ value: id, label }))}
          onValueChange={(id) => {
            const chosen = fields.find((other) => other.id === id)
            if (chosen) onChange(withField(layer, chosen))
          }}
        />
        <Select
          aria-label={`Filter layer ${place} operator`}
          value={layer.operator}
          options={operators}
          onValueChange={(chosen) => {
            const operator = operatorsOf(field).find((other) => other === chosen)
            if (operator) onChange(withOperator(layer, operator))
          }}
        />
        <LayerValue place={place} layer={layer} field={field} onChange={onChange} />
      </div>
      <Button
        variant="quiet"
        size="sm"
        icon={<XGlyph />}
        aria-label={`Remove filter layer ${place}`}
        title="Remove"
        onClick={() => onRemove()}
      />
    </li>
  )
}

interface LayerValueProps extends Pick<FilterLayerRowProps, 'layer' | 'onChange'> {
  place: number
  field: LayerField
}

function LayerValue({ place, layer, field, onChange }: LayerValueProps) {
  const { needs } = OPERATOR_RULES[layer.operator]
  const name = `Filter layer ${place} value`
  if (needs === 'nothing') {
    return <span className="self-center px-1 text-footnote text-muted-foreground">No value needed</span>
  }
  if (field.kind === 'select') {
    return (
      <Select
        aria-label={name}
        value={layer.value}
        options={field.options ?? []}
        searchAt={12}
        onValueChange={(value) => onChange({ ...layer, value })}
      />
    )
  }
  if (needs === 'text' && field.kind !== 'number') {
    return (
      <Input
        width="full"
        aria-label={name}
        placeholder="Value…"
        value={layer.value}
        onChange={({ target }) => onChange({ ...layer, value: target.value })}
      />
    )
  }
  return (
    <div className="flex min-w-0 items-center gap-1.5">
      <NumberText
        name={name}
        placeholder={field.placeholder}
        unit={field.unit}
        kept={layer.value}
        onChange={(value) => onChange({ ...layer, value })}
      />
      {needs === 'two numbers' && (
        <>
          <span className="text-footnote text-muted-foreground">and</span>
          <NumberText
            name={`Filter layer ${place} upper value`}
            unit={field.unit}
            kept={layer.valueTo ?? ''}
            onChange={(valueTo) => onChange({ ...layer, valueTo })}
          />
        </>
      )}
    </div>
  )
}

interface NumberTextProps {
  name: string
  placeholder?: string | undefined
  unit: string | undefined
  kept: string
  onChange(kept: string): void
}

function NumberText({ name, placeholder = 'Value', unit, kept, onChange }: NumberTextProps) {
  const [typed, setTyped] = useState('')
  const text = numberToKeep(typed, unit) === kept ? typed : keptNumberText(kept)
  // A sign alone is the beginning of a number.
  const isWrong = /[\d\p{L}]/u.test(text) && isNoNumber(text, unit)
  return (
    <Input
      width="full"
      aria-label={name}
      inputMode="decimal"
      placeholder={placeholder}
      mark={isWrong ? 'invalid' : undefined}
      aria-invalid={isWrong || undefined}
      title={isWrong ? 'This is no number' : undefined}
      value={text}
      onChange={({ target }) => {
        setTyped(target.value)
        onChange(numberToKeep(target.value, unit))
      }}
    />
  )
}
