// Colours are "#rrggbb". A computed one is in lower case; one that is returned as it came keeps its case.
import { channelsOf, channelsOfHsl, colorOf, contrastOf, hslOf } from '@quendal/kit/color'

export const DARK_SURFACE = '#0E0F14'

/** Moves the colour by a fraction of the way toward white ("w") or black. */
export function mixColor(color: string, fraction: number, toward: 'w' | 'k'): string {
  const target = toward === 'w' ? 255 : 0
  return colorOf(channelsOf(color).map((channel) => channel + (target - channel) * fraction))
}

export const contrastRatio = (one: string, other: string): number => contrastOf(channelsOf(one), channelsOf(other))

/** The colour itself when it reads on a dark page; else the least paler one that does. */
export function nodeOnDark(color: string): string {
  let lifted = color
  for (let fraction = 0.05; contrastRatio(lifted, DARK_SURFACE) < 3; fraction += 0.05) {
    lifted = mixColor(color, fraction, 'w')
  }
  return lifted
}

/** The paler colour for a dark page; nothing for a colour that needs none. */
export function liftOnDark(color: string): string | undefined {
  const lifted = nodeOnDark(color)
  return lifted === color ? undefined : lifted
}

/** The glyph's colour in the field look. */
export function fieldInk(color: string): string {
  const base = nodeOnDark(color)
  for (let fraction = 0.38; fraction < 0.9; fraction += 0.06) {
    const ink = mixColor(base, fraction, 'w')
    if (contrastRatio(ink, '#343947') >= 3.2) return ink
  }
  return mixColor(color, 0.9, 'w')
}

/** The colour made lighter by so many points of HSL lightness. */
export function liftColor(color: string, points: number): string {
  const { hue, saturation, lightness } = hslOf(color)
  const lifted = Math.min(0.96, lightness + points / 100)
  return colorOf(channelsOfHsl({ hue, saturation, lightness: lifted }))
}
