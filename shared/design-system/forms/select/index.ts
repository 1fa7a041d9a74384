// Take this choice in pages and forms. Its twin in dialogs, panels and blocks is `control-select`.
export {
  Select,
  SelectContent,
  SelectGroup,
  SelectScrollDownButton,
  SelectScrollUpButton,
  SelectValue,
} from './content'
export { SelectItem, type SelectItemProps, SelectLabel, SelectSeparator } from './rows'
export {
  SelectChevron,
  SelectTrigger,
  type SelectTriggerLook,
  selectTriggerName,
  selectTriggerVariants,
} from './trigger'
