export type { PrintOptionsDialogProps } from './print-options'
export { PrintOptionsDialog } from './print-options-dialog'
export {
  type BooleanSetting,
  defaultSettingValues,
  type NumberSetting,
  type Printer,
  type PrintHtml,
  type PrintSetting,
  type PrintVariant,
  type RangeSetting,
  type SelectSetting,
  type SettingValue,
  type SettingValues,
  settingsForVariant,
} from './printer'
export { type PrintTrigger, usePrintTrigger } from './use-print-trigger'
