export { HueCard, type HueCardProps, HueGrid, type HueGridProps } from './hue-card'
export { HueList, type HueListProps, HueRow, type HueRowProps } from './hue-row'
export { HUE_TONE } from './hue-tone'
export { IosWidget, type IosWidgetProps } from './ios-widget'
