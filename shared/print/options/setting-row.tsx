/*
 * Turns one print setting into a row with its words and a control that fits its type. The exported
 * component picks the row, and the rows keep no state: a value comes in through `values` and a
 * change goes out through `onChange`, under the setting's id or, for a range, the id of one end.
 * What is shown changes only when new `values` come back.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { SegmentedControl } from '@quendal/design-system/control-tabs'
import { NumberInput } from '@quendal/design-system/number-input'
import type { ReactNode } from 'react'
import type { BooleanSetting, NumberSetting, PrintSetting, RangeSetting, SettingValues } from './printer'

interface RowProps<Setting> {
  readonly setting: Setting
  readonly values: SettingValues
  /**
   * Gets an object with the one entry that changed, so the receiver has to merge it into the
   * values it holds, or the others are lost.
   */
  onChange(changed: SettingValues): void
}

const ROW_CLASS = 'flex w-full flex-wrap items-center gap-x-3 gap-y-2 rounded-lg border px-3 py-2.5'

const Words = ({ setting: { label, description } }: { setting: PrintSetting }) => (
  <span className="min-w-0 flex-1 basis-40">
    <span className="block font-medium text-sm">{label}</span>
    {description && <span className="block text-muted-foreground text-xs">{description}</span>}
  </span>
)

const Row = ({ setting, children }: { setting: PrintSetting; children: ReactNode }) => (
  <div className={ROW_CLASS}>
    <Words setting={setting} />
    {children}
  </div>
)

/**
 * Only a stored `true` ticks the box, so a missing value shows as unticked. The label spans the
 * whole row, and a press on the words ticks the box too.
 */
function BooleanRow({ setting, values, onChange }: RowProps<BooleanSetting>) {
  const id = `print-setting-${setting.id}`
  return (
    <label htmlFor={id} className={`${ROW_CLASS} hover:bg-fill`}>
      <Checkbox
        id={id}
        checked={values[setting.id] === true}
        onCheckedChange={(checked) => onChange({ [setting.id]: checked === true })}
      />
      <Words setting={setting} />
    </label>
  )
}

function RangeRow({ setting, values, onChange }: RowProps<RangeSetting>) {
  const { label, fromId, toId, min = 0, fromPlaceholder = 'start', toPlaceholder = 'end' } = setting
  // Here 0 means an open end. A stored 0, a missing value and a text that is no number show as an
  // empty field with its placeholder, and an emptied field is reported as 0. Each end reports
  // under its own id and leaves the other alone.
  const end = (id: string, name: string, placeholder: string) => (
    <NumberInput
      integer
      clamp
      width="xs"
      min={min}
      aria-label={`${label} — ${name}`}
      placeholder={placeholder}
      value={Number(values[id]) || undefined}
      onValueChange={(value = 0) => onChange({ [id]: value })}
    />
  )
  return (
    <Row setting={setting}>
      <span className="flex items-center gap-2">
        {end(fromId, 'from', fromPlaceholder)}
        <span className="text-muted-foreground text-sm">to</span>
        {end(toId, 'to', toPlaceholder)}
      </span>
    </Row>
  )
}

/**
 * Unlike in a range, a stored 0 is a value and is shown, since `??` passes over null and undefined
 * alone. An emptied field reports the default.
 */
function NumberRow({ setting, values, onChange }: RowProps<NumberSetting>) {
  const { id, label, defaultValue, min = 0, max } = setting
  return (
    <Row setting={setting}>
      <NumberInput
        integer
        clamp
        width="xs"
        min={min}
        max={max}
        aria-label={label}
        value={Number(values[id] ?? defaultValue)}
        onValueChange={(value = defaultValue) => onChange({ [id]: value })}
      />
    </Row>
  )
}

/** Number fields correct what lies outside their bounds when they are left: "15" begins with a 1. */
export function SettingRow({ setting, ...row }: RowProps<PrintSetting>) {
  switch (setting.type) {
    case 'boolean':
      return <BooleanRow setting={setting} {...row} />
    case 'range':
      return <RangeRow setting={setting} {...row} />
    case 'number':
      return <NumberRow setting={setting} {...row} />
    case 'select':
      // The control compares texts, so a stored 2 selects the option '2'.
      return (
        <Row setting={setting}>
          <SegmentedControl
            size="sm"
            aria-label={setting.label}
            data={[...setting.options]}
            value={String(row.values[setting.id] ?? setting.defaultValue)}
            onValueChange={(value) => row.onChange({ [setting.id]: value })}
          />
        </Row>
      )
    default:
      return null
  }
}
