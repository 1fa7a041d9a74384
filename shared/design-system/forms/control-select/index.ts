// Take this choice in dialogs, panels and blocks. Its twin in pages and forms is `select`.
export type { SelectProps } from './create-select'
export type { SelectOption } from './option'
export { Select } from './select'
export { PickerServerSearch, type ServerSearch } from './server-search'
