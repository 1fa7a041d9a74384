export { FloatingSheet, type FloatingSheetProps } from './floating-sheet'
