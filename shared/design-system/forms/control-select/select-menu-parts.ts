import type {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuLabel,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import type { ComponentProps, ComponentType } from 'react'

/** A dropdown menu's parts, whether it is there or still to be loaded. */
export interface SelectMenuParts {
  readonly Root: ComponentType<ComponentProps<typeof DropdownMenu>>
  readonly Trigger: ComponentType<ComponentProps<typeof DropdownMenuTrigger>>
  readonly Content: ComponentType<ComponentProps<typeof DropdownMenuContent>>
  readonly RadioGroup: ComponentType<ComponentProps<typeof DropdownMenuRadioGroup>>
  readonly RadioItem: ComponentType<ComponentProps<typeof DropdownMenuRadioItem>>
  readonly Label: ComponentType<ComponentProps<typeof DropdownMenuLabel>>
  readonly Separator: ComponentType<ComponentProps<typeof DropdownMenuSeparator>>
}
