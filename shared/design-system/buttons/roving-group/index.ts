export { enterRovingGroup, focusRovingEdge, leavingArrow } from './moves'
export { RovingGroup, type RovingGroupProps } from './roving-group'
