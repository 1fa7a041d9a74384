import {
  DeferredDropdownMenu,
  DeferredDropdownMenuContent,
  DeferredDropdownMenuLabel,
  DeferredDropdownMenuRadioGroup,
  DeferredDropdownMenuRadioItem,
  DeferredDropdownMenuSeparator,
  DeferredDropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu/deferred'
import { createSelect } from './create-select'

/** A `Select` whose menu loads when it is first approached, for places that seldom need one. */
export const DeferredSelect = /* @__PURE__ */ createSelect({
  Root: DeferredDropdownMenu,
  Trigger: DeferredDropdownMenuTrigger,
  Content: DeferredDropdownMenuContent,
  RadioGroup: DeferredDropdownMenuRadioGroup,
  RadioItem: DeferredDropdownMenuRadioItem,
  Label: DeferredDropdownMenuLabel,
  Separator: DeferredDropdownMenuSeparator,
})
