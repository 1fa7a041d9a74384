import { channelsOf, colorOf, hslOf } from '@quendal/kit/color'

/** The hue in degrees; saturation and value from 0 to 1. */
export interface Hsv {
  readonly h: number
  readonly s: number
  readonly v: number
}

export const isHexColor = (value: unknown): value is string => typeof value === 'string' && /^#[\da-f]{6}$/i.test(value)

export function hexToHsv(hex: string): Hsv {
  const shares = channelsOf(hex).map((channel) => channel / 255)
  const [most, least] = [Math.max(...shares), Math.min(...shares)]
  return { h: hslOf(hex).hue, s: most === 0 ? 0 : (most - least) / most, v: most }
}

export function hsvToHex({ h, s, v }: Hsv): string {
  return colorOf(
    [5, 3, 1].map((offset) => {
      const sixths = (offset + h / 60) % 6
      return (v - v * s * Math.max(0, Math.min(sixths, 4 - sixths, 1))) * 255
    }),
  )
}
