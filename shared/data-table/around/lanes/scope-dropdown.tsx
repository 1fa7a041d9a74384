/*
 * Draws one select for a scope, or the ready control that the record carries in its place. The
 * value comes with the record, and onChange hears of a new one.
 */
import { flag } from '@quendal/design-system/attributes'
import { DeferredSelect } from '@quendal/design-system/control-select/deferred-select'
import type { ReactNode } from 'react'

interface ScopeChoice {
  readonly value: string
  readonly label: string
  readonly disabled?: boolean
}

export type ScopeDropdownRecord =
  | {
      /** Names the control. */
      readonly label: string
      readonly options: readonly ScopeChoice[]
      readonly value: string
      readonly disabled?: boolean
      onChange?(value: string): void
    }
  /** A control that is ready, and drawn as it is. */
  | { readonly control: ReactNode }

export function ScopeDropdown({ record, icon }: { record: ScopeDropdownRecord; icon?: ReactNode }) {
  // The key decides, not its value: a control of null draws nothing. The icon is not used here.
  if ('control' in record) return record.control
  const { label, options, value, disabled, onChange } = record
  // Disabled options are left out altogether, so "unfiltered" means that the first enabled option
  // is chosen.
  const offered = options.filter((option) => !option.disabled)
  return (
    <span
      data-orvek-table-scope-native-unfiltered={flag(offered[0]?.value === value)}
      className="inline-flex min-w-0 max-w-full"
    >
      <DeferredSelect
        aria-label={label}
        align="end"
        icon={icon}
        value={value}
        disabled={disabled}
        options={offered}
        onValueChange={onChange}
      />
    </span>
  )
}
