// Take this switch in dialogs, panels and blocks. Its twin in pages and forms is `switch`.
export { Switch } from './switch'
