import { cn } from '@quendal/design-system/cn'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { SelectChevron } from '@quendal/design-system/select/trigger'
import type { ComponentProps } from 'react'

export interface SelectOption {
  readonly value: string
  readonly label: string
  readonly disabled?: boolean
}

export interface SelectProps extends Pick<ComponentProps<'button'>, 'disabled' | 'className' | 'style' | 'aria-label'> {
  /** Null chooses nothing. */
  value: string | null
  options: readonly SelectOption[]
  onValueChange?(value: string): void
  onOpenChange?(open: boolean): void
  align?: 'start' | 'center' | 'end'
}

/** The single choice of the control family: a button that shows the chosen option, and opens a menu of all. */
export function Select({
  value,
  options,
  onValueChange,
  onOpenChange,
  align = 'start',
  className,
  ...props
}: SelectProps) {
  const shown = options.find((option) => option.value === value)?.label ?? value
  return (
    <DropdownMenu onOpenChange={onOpenChange}>
      <DropdownMenuTrigger
        data-orvek-control="select"
        // As a plain button its name would cover its text, and the choice would not be read.
        role="combobox"
        className={cn('orvek-control orvek-control-select', className)}
        {...props}
      >
        <span className="orvek-control-select-value">
          <span className="truncate">{shown}</span>
        </span>
        <SelectChevron />
      </DropdownMenuTrigger>
      <DropdownMenuContent align={align} width="picker" maxHeight="lg">
        <DropdownMenuRadioGroup value={value ?? undefined} onValueChange={onValueChange}>
          {options.map((option) => (
            <DropdownMenuRadioItem key={option.value} value={option.value} disabled={option.disabled}>
              <span className="truncate">{option.label}</span>
            </DropdownMenuRadioItem>
          ))}
        </DropdownMenuRadioGroup>
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
