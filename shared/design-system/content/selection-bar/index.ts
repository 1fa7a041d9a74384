export { SelectionBar, type SelectionBarProps } from './selection-bar'
export { type RowSelection, useRowSelection } from './use-row-selection'
