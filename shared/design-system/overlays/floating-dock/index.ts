export { BalancedFloatingDock, type DockItem, FloatingDock, type FloatingDockProps } from './floating-dock'
