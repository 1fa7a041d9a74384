export { IconSelect } from './icon-select'
export type { IconSelectItem, IconSelectProps } from './items'
