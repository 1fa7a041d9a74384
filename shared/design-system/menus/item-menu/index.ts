export { MENU_OPEN_KEYS } from '@quendal/design-system/dropdown-menu/use-trigger-handlers'
export { narrowedSections } from '@quendal/design-system/menu-search/narrowing'
export { ROW_BRIVEL_LABEL } from './brivel'
export {
  type CheckboxItem,
  type CommandItem,
  type ItemMenuConfig,
  isCheckboxItem,
  isCommandItem,
  isLazyMenuPart,
  isLinkItem,
  isSubmenuItem,
  type LinkItem,
  type MenuConfig,
  type MenuItem,
  type MenuSection,
  resolveThunk,
  type SubmenuItem,
} from './entries'
export { entryRow } from './entry-row'
export { type ItemContextMenuProps, type ItemMenuHost, ItemMenuHostContext } from './host'
export { ItemContextMenu } from './item-context-menu'
export { ItemMenu } from './item-menu'
export { menuOpensBeside } from './opens-beside'
export { runMenuCommand, runMenuToggle } from './run-entries'
export type { ItemMenuProps } from './trigger'
