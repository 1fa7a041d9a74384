export { moveId } from './order'
export { type ReorderItem, ReorderList, type ReorderListProps } from './reorder-list'
