import { type Hsl, hexToHsl, hslContrast, hslText, normalizeHex } from './hsl'
import { DEFAULT_ACCENT } from './presets'

/** The page's background that each mode's shades must be readable on. */
export const ACCENT_SURFACES = { light: '240 6% 99%', dark: '240 4% 12.5%' } as const

const WHITE = '0 0% 100%'
const NEAR_BLACK = '240 10% 10%'
const DARK_PRIMARY = { contrast: 3, limit: 80 }
const INKS = { light: { contrast: 5.5, limit: 10 }, dark: { contrast: 5.5, limit: 92 } }

export type AccentMode = keyof typeof ACCENT_SURFACES

export interface AccentShades {
  readonly primary: string
  /** Text on the primary colour. */
  readonly primaryForeground: string
  /** The primary colour as text. */
  readonly primaryInk: string
}

/** Moves the lightness away from the mode's surface, point by point, until the contrast or the limit is reached. */
function readableShade(start: Hsl, mode: AccentMode, { contrast, limit }: typeof DARK_PRIMARY): Hsl {
  const step = mode === 'dark' ? 1 : -1
  let shade = start
  while ((limit - shade.l) * step > 0 && hslContrast(hslText(shade), ACCENT_SURFACES[mode]) < contrast) {
    shade = { ...shade, l: shade.l + step }
  }
  return shade
}

/** Shades of any colour that a person may pick, each readable where it is used. */
export function accentShades(color: unknown, mode: AccentMode): AccentShades {
  const given = hexToHsl(normalizeHex(color) ?? DEFAULT_ACCENT.hex)
  const shade = mode === 'dark' ? readableShade(given, mode, DARK_PRIMARY) : given
  const primary = hslText(shade)
  return {
    primary,
    primaryForeground: hslContrast(primary, WHITE) >= hslContrast(primary, NEAR_BLACK) ? WHITE : NEAR_BLACK,
    primaryInk: hslText(readableShade(shade, mode, INKS[mode])),
  }
}
