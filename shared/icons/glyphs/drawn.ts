// The glyphs whose drawing is not that of the icon set's icon of the same name.
import { createGlyph } from './create-glyph'
import { STROKE_ICON_PATHS } from './stroke-paths'

export const CircleCheckGlyph = /* @__PURE__ */ createGlyph('circle-check', [
  ['circle', { cx: 12, cy: 12, r: 10 }],
  ['path', { d: 'M16 9 10.5 14.5 8 12' }],
])

export const FilePlusGlyph = /* @__PURE__ */ createGlyph('file-plus', [
  ['path', { d: 'M4 8V4a2 2 0 0 1 2-2h9l5 5v13a2 2 0 0 1-2 2H6' }],
  ['path', { d: 'M14 2v4a2 2 0 0 0 2 2h4' }],
  ['path', { d: 'M3 15h6' }],
  ['path', { d: 'M6 12v6' }],
])

/** Two squares with soft corners: what copies, exports and hands on. */
export const BrivelGlyph = /* @__PURE__ */ createGlyph(
  'portal',
  STROKE_ICON_PATHS.portal.map((d) => ['path', { d }]),
)
