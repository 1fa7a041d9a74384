export type { DockItem } from './dock-item'
export { BalancedFloatingDock, FloatingDock, type FloatingDockProps } from './floating-dock'
