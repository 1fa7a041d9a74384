// Shows any JSON value, of any size: as code, tree, table and more. What stands here loads little; the rest comes when
// a viewer is first drawn, pointed at or switched to another view.
export type { JsonComparison } from './context'
export { OrvekJson } from './orvek-json'
export type { JsonAction, OrvekJsonProps } from './props'
