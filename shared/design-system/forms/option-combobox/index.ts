export { OptionCombobox, type OptionComboboxProps } from './option-combobox'
export type { OptionGroup, OptionTexts } from './options'
