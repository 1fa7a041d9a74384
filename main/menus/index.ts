export { AppMenus } from './app-menus'
export { UpdateMenuRow } from './update-menu-row'
