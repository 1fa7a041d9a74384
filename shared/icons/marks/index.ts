export { AGENT_ICON_NAMES, AgentsGlyph } from './agents-glyph'
export { loadCustomMark } from './load-mark'
export { CUSTOM_MARK_NAMES, customMarkNames, isCustomMarkName } from './names'
export { type IconTree, makeTreeIcon } from './tree-icon'
