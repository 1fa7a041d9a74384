export { ItemMenuDrawer, type ItemMenuDrawerProps } from './item-menu-drawer'
export { drawerLevel } from './level'
export { DrawerMenuRow, DrawerMenuRows } from './rows'
