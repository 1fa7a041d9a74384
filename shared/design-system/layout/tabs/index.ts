// Take these tabs in pages and forms. Their twins in dialogs, panels and blocks are `control-tabs`.
export { SegmentedControl, type SegmentedControlProps } from './segmented-control'
export {
  TABS_CONTENT_PADDING_CLASS,
  Tabs,
  TabsContent,
  type TabsContentProps,
  TabsList,
  type TabsProps,
  TabsTrigger,
  TabsTriggerCore,
} from './tabs'
