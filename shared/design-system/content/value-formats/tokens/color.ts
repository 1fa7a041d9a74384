import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { readPlainNumber } from '../readers'
import { readTokenRecord } from './token-record'

export interface ColorToken {
  readonly light: string
  readonly dark?: string
  /** The least contrast ratio that the color must keep, from 1 to 21. */
  readonly min?: number
}

/** Eight digits carry an opacity, which the color of a shadow nearly always has. */
const HEX_COLOR = /^#(?:[\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/

/** A hex color in its long, lower-case form: "#ABC" is "#aabbcc". */
export function readHexColor(value: unknown): string | null {
  const color = stringOrEmpty(value).trim().toLowerCase()
  if (!HEX_COLOR.test(color)) return null
  return color.length === 4 ? color.replace(/\w/g, '$&$&') : color
}

export function readColorToken(value: unknown): ColorToken | null {
  const record = readTokenRecord(value) ?? { light: value }
  const light = readHexColor(record.light)
  if (!light) return null
  const dark = readHexColor(record.dark)
  const min = readPlainNumber(record.min)
  return { light, ...(dark && { dark }), ...(min !== null && min >= 1 && min <= 21 && { min }) }
}

export function colorTokenText({ light, dark }: ColorToken): string {
  return dark ? `${light} / ${dark}` : light
}
