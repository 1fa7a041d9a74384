import { channelsOfHsl, contrastOf, hslOf } from '@quendal/kit/color'
import { stringOrEmpty } from '@quendal/kit/unknown-value'

/** The hue in degrees; saturation and lightness from 0 to 100. */
export interface Hsl {
  readonly h: number
  readonly s: number
  readonly l: number
}

/** "#aabbcc" for " ABC "; null for what is no colour of three or six digits. */
export function normalizeHex(value: unknown): string | null {
  const digits = /^#?([\da-f]{3}|[\da-f]{6})$/.exec(stringOrEmpty(value).trim().toLowerCase())?.[1]
  if (!digits) return null
  return `#${digits.length === 3 ? digits.replace(/./g, '$&$&') : digits}`
}

export function hexToHsl(hex: string): Hsl {
  const { hue, saturation, lightness } = hslOf(hex)
  return { h: Math.round(hue), s: Math.round(saturation * 100), l: Math.round(lightness * 100) }
}

/** The three bare numbers that the colour tokens hold. */
export const hslText = ({ h, s, l }: Hsl): string => `${h} ${s}% ${l}%`

function channelsOfText(text: string) {
  const [hue = 0, saturation = 0, lightness = 0] = text.replaceAll('%', '').split(' ').map(Number)
  return channelsOfHsl({ hue, saturation: saturation / 100, lightness: lightness / 100 })
}

export const hslContrast = (one: string, other: string): number =>
  contrastOf(channelsOfText(one), channelsOfText(other))
