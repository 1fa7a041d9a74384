// Take this field of several lines in dialogs, panels and blocks. Its twin in pages and forms is `textarea`.
export { Textarea, type TextareaProps } from './textarea'
