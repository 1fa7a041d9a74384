// Icons whose names are chosen at run time, for views that want none of the built page's static table.
export { openIconGate } from '../idle-gate'
export { DynamicIcon, IconResolver, loadIcons, NO_ICON, registerStaticIcons } from './resolver'
