export { DisclosureHeader, type DisclosureHeaderProps } from './disclosure-header'
export {
  TreeDisclosure,
  TreeDisclosureButton,
  type TreeDisclosureButtonProps,
  type TreeDisclosureProps,
  treeIndentStyle,
} from './tree'
