export { asSetGlyph } from './as-set-glyph'
export { hasSetIcon, iconNameCandidates, loadSetIcon, SET_NON_ICON_EXPORTS } from './set-icon'
export { loadSetNamespace } from './set-namespace'
