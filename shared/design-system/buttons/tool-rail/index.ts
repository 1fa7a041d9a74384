export { ToolRail, type ToolRailItem, type ToolRailProps } from './tool-rail'
