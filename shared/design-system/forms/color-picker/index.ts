export { ColorPickerDialog, type ColorPickerDialogProps } from './color-picker-dialog'
export { type Hsv, hexToHsv, hsvToHex } from './hsv'
export { openColorPickerDialog } from './open-color-picker-dialog'
