export { UpdateMenuRow } from './update-menu-row'
