export { AppMenus } from './app-menus'
