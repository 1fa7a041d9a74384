// Take these one-line fields in pages and forms. The twin in dialogs, panels and blocks is `control-input`.
export { Field, type FieldProps, SearchField } from './field'
export {
  BasicInput,
  EnterInput,
  INPUT_DENSITIES,
  Input,
  type InputProps,
  InputWithPrefix,
  type InputWithPrefixProps,
} from './input'
export { LABEL_GAPS, LABEL_STACKS, LABEL_WIDTHS, Label, type LabelProps } from './label'
export { FIELD_STATE_CLASS, FIELD_SURFACE_CLASS } from './surface'
