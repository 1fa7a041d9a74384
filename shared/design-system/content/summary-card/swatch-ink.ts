import { channelsOf, relativeLuminance } from '@quendal/kit/color'

const BRIGHT = 0.4

/** The colour of a text on the swatch; nothing where the swatch is no colour in hexadecimal digits. */
export function swatchInk(swatch: string): string | undefined {
  const digits = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(swatch.trim())?.[1]
  if (!digits) return undefined
  const color = `#${digits.length === 3 ? digits.replace(/./g, '$&$&') : digits}`
  return relativeLuminance(channelsOf(color)) > BRIGHT ? '#111111' : '#ffffff'
}
