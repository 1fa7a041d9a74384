export type { SelectProps } from './create-select'
export type { SelectOption } from './option'
export { Select } from './select'
export { PickerServerSearch, type ServerSearch } from './server-search'
