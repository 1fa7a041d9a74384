export { HelpIcon, type HelpIconProps } from './help-icon'
export { LabeledField, type LabeledFieldProps } from './labeled-field'
