// Colour arithmetic. A colour is "#rrggbb"; a computed one is in lower case.

/** From 0 to 255, not always whole. */
export type Channels = readonly [red: number, green: number, blue: number]

/** The hue in degrees; saturation and lightness from 0 to 1. */
interface HslColor {
  readonly hue: number
  readonly saturation: number
  readonly lightness: number
}

/**
 * Needs all six digits: "#fff" would give 255, 15 and NaN.
 */
export function channelsOf(color: string): Channels {
  const channelAt = (start: number) => Number.parseInt(color.slice(start, start + 2), 16)
  return [channelAt(1), channelAt(3), channelAt(5)]
}

/**
 * Rounds here, so that computed channels may stay fractions until now. Each has to lie within 0 to
 * 255, since 256 would be written with three digits.
 */
export function colorOf(channels: readonly number[]): string {
  return `#${channels.map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`
}

/**
 * "#336699" has the shares 0.2, 0.4 and 0.6: blue is most, so sixths is -0.2 / 0.4 + 4 = 3.5, the
 * hue 210, the saturation 0.5 and the lightness 0.4.
 */
export function hslOf(color: string): HslColor {
  const [red = 0, green = 0, blue = 0] = channelsOf(color).map((channel) => channel / 255)
  const [most, least] = [Math.max(red, green, blue), Math.min(red, green, blue)]
  const spread = most - least
  const lightness = (most + least) / 2
  // A grey has no hue. Leaving here also keeps the divisions below from dividing by zero, black
  // and white included.
  if (spread === 0) return { hue: 0, saturation: 0, lightness }
  const sixths =
    most === red ? (green - blue) / spread : most === green ? (blue - red) / spread + 2 : (red - green) / spread + 4
  // With red the most and blue above green, sixths is negative: "#ff00ff" gives -1, which becomes
  // 300 degrees.
  return { hue: (sixths * 60 + 360) % 360, saturation: spread / (1 - Math.abs(2 * lightness - 1)), lightness }
}

/**
 * The way back from `hslOf`, unrounded: 210, 0.5 and 0.4 give a reach of 0.2, and so about 51, 102
 * and 153.
 */
export function channelsOfHsl({ hue, saturation, lightness }: HslColor): Channels {
  const reach = saturation * Math.min(lightness, 1 - lightness)
  function channelAt(offset: number): number {
    const twelfths = (offset + hue / 30) % 12
    return 255 * (lightness - reach * Math.max(-1, Math.min(twelfths - 3, 9 - twelfths, 1)))
  }
  return [channelAt(0), channelAt(8), channelAt(4)]
}

/** The relative luminance of WCAG 2. */
export function relativeLuminance([red, green, blue]: Channels): number {
  const linear = (share: number) => (share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4)
  return 0.2126 * linear(red / 255) + 0.7152 * linear(green / 255) + 0.0722 * linear(blue / 255)
}

/**
 * The order of the two doesn't matter: from 1 for equal colours to 21 for black and white.
 */
export function contrastOf(one: Channels, other: Channels): number {
  const luminances = [relativeLuminance(one), relativeLuminance(other)]
  return (Math.max(...luminances) + 0.05) / (Math.min(...luminances) + 0.05)
}
