export { MENU_LOOK_CLASSES, menuLookItemClass } from './classes'
export {
  MenuLookContextCheckboxItem,
  MenuLookContextContent,
  MenuLookContextItem,
  MenuLookContextLabel,
  MenuLookContextSeparator,
  MenuLookContextSub,
  MenuLookContextSubContent,
  MenuLookContextSubTrigger,
} from './context'
export {
  MenuLookDropdownCheckboxItem,
  MenuLookDropdownContent,
  MenuLookDropdownItem,
  MenuLookDropdownLabel,
  MenuLookDropdownSeparator,
  MenuLookDropdownSub,
  MenuLookDropdownSubContent,
  MenuLookDropdownSubTrigger,
} from './dropdown'
export { makeMenuLookParts } from './make-parts'
export { MenuBox, MenuSwitch } from './marks'
export { MenuLookMoreBelow } from './more-below'
export { MenuLookDivider, MenuLookHeader, MenuLookItem, type MenuLookItemProps, MenuLookPanel } from './plain'
export { MenuLookPopoverContent, makeMenuLookPopoverPanel } from './popover'
export { rovingMenuKeys, setRovingStop, useRovingMenuFocus } from './roving'
export { MenuLookIconSlot, MenuLookRowText, type RowContent } from './row-text'
