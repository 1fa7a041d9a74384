// Take these tabs in dialogs, panels and blocks. Their twins in pages and forms are `tabs`.
export type { SegmentItem } from './segment-item'
export { SegmentedControl, type SegmentedControlProps } from './segmented-control'
export {
  focusOnClick,
  TabsList,
  type TabsListProps,
  TabsPanel,
  type TabsPanelProps,
  TabsTrigger,
} from './tab-parts'
export { Tabs, type TabsProps } from './tabs'
