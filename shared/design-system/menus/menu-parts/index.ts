// What dropdown menus, context menus and the menu look have in common.
export { menuCollisionPadding, readBottomClearance, readTopClearance } from './clearance'
export { announceMenuChoice, MENU_CHOICE_EVENT } from './menu-choice'
export { MenuScrollEdge, useMenuScrollSurface } from './scroll-surface'
export { isNewTabClick, linkItemSelect, reportingSelect } from './select'
export { useSubmenuFocusOutside, useSubmenuPlacement } from './submenu'
export { useScrollFade } from './use-scroll-fade'
