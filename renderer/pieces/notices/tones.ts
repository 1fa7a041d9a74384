import { CircleCheckGlyph, InfoGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'

/** The wash is that of a banner on its own; in a stack, the stack gives the surface. */
export const BANNER_TONES = {
  neutral: { wash: 'bg-fill', ink: 'text-label-secondary', Glyph: InfoGlyph, role: 'status' },
  info: { wash: 'bg-system-blue/10', ink: 'text-system-blue', Glyph: InfoGlyph, role: 'status' },
  warning: { wash: 'bg-system-orange/12', ink: 'text-system-orange', Glyph: TriangleAlertGlyph, role: 'alert' },
  danger: { wash: 'bg-system-red/10', ink: 'text-system-red', Glyph: TriangleAlertGlyph, role: 'alert' },
  success: { wash: 'bg-system-green/10', ink: 'text-system-green', Glyph: CircleCheckGlyph, role: 'status' },
} as const

export type BannerTone = keyof typeof BANNER_TONES
