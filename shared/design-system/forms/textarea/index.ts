// Take this field of several lines in pages and forms. Its twin in dialogs, panels and blocks is `control-textarea`.
export {
  BasicTextarea,
  type BasicTextareaProps,
  Textarea,
  type TextareaProps,
  TextareaWithPrefix,
  type TextareaWithPrefixProps,
} from './textarea'
