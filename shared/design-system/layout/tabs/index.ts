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
