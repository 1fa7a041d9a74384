export { type SegmentItem, Tabs, type TabsProps } from './tabs'
