export { AnchoredToolbar, type AnchoredToolbarProps, type AnchorRect } from './anchored-toolbar'
