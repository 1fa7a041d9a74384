export { CreatablePicker, type CreatablePickerProps } from './creatable-picker'
export type { PickerOption } from './options'
export type { PickerFooterAction } from './sections'
