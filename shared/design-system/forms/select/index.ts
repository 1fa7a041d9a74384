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
