export { type IconAction, mergeActionSlots } from './actions'
export { CopyHostingMenu, RowOverflowMenu } from './overflow-menu'
export { TableIconActions, type TableIconActionsProps } from './table-icon-actions'
