export { openToolbarAction } from './open-action'
export { type OverflowMenuFacts, OverflowToolbar, type OverflowToolbarProps } from './overflow-toolbar'
export type { ToolbarAction } from './toolbar-action'
