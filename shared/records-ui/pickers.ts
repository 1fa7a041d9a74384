// The pickers that code of applets gets, beside those of the package's index.
export { TableChooser } from './record-picker'
