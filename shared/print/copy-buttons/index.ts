export { CopyButtons, type CopyButtonsProps } from './copy-buttons'
