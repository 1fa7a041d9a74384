export {
  announceMenuChoice,
  isNewTabClick,
  linkItemSelect,
  MENU_CHOICE_EVENT,
  menuCollisionPadding,
  readBottomClearance,
  readTopClearance,
  reportingSelect,
  useMenuScrollSurface,
  useScrollFade,
  useSubmenuFocusOutside,
  useSubmenuPlacement,
} from '@quendal/design-system/menu-parts'
export { DropdownMenuContent, type DropdownMenuContentProps, DropdownMenuSubContent } from './panels'
export { DropdownMenu, type DropdownMenuProps, DropdownMenuSub, DropdownMenuTrigger } from './root'
export {
  DropdownMenuCheckboxItem,
  DropdownMenuGroup,
  DropdownMenuItem,
  type DropdownMenuItemProps,
  DropdownMenuLabel,
  DropdownMenuPortal,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuSeparator,
  DropdownMenuShortcut,
  DropdownMenuSubTrigger,
} from './rows'
