// Take this one-line field in dialogs, panels and blocks. Its twin in pages and forms is `Input` of `fields`.
export { Input, type InputProps } from './input'
