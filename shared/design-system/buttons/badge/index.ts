export { Badge, type BadgeProps, BadgeRow } from './badge'
export { type BadgeLook, badgeVariants } from './badge-variants'
export { ControlBadge, type ControlBadgeProps } from './control-badge'
export { NativeTitleScope, useNativeTitleScope } from './native-title-scope'
