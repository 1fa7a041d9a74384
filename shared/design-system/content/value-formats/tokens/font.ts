/*
 * Reads a stored type style into a FontToken and writes that token as one line of text. A family
 * name and a size above zero are required; the weight has a default, and the other parts are left
 * out when they cannot be read.
 */
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { readPlainNumber } from '../readers'
import { readTokenRecord } from './token-record'

export interface FontToken {
  readonly font: string
  readonly weight: number
  readonly size: number
  readonly lineHeight?: number
  /** In em. */
  readonly letterSpacing?: number
  readonly italic?: true
}

const REGULAR_WEIGHT = 400

export const FONT_WEIGHTS: Readonly<Record<number, string>> = {
  100: 'Thin',
  200: 'Extra light',
  300: 'Light',
  400: 'Regular',
  500: 'Medium',
  600: 'Semibold',
  700: 'Bold',
  800: 'Extra bold',
  900: 'Black',
}

export function readFontToken(value: unknown): FontToken | null {
  const record = readTokenRecord(value) ?? {}
  const font = stringOrEmpty(record.font).trim()
  const size = readPlainNumber(record.size) ?? 0
  if (!font || size <= 0) return null
  // Zero stands for an absent line height and is dropped here. A letter spacing of 0 is kept in
  // the token and disappears only from the text.
  const lineHeight = readPlainNumber(record.lineHeight) ?? 0
  const letterSpacing = readPlainNumber(record.letterSpacing)
  return {
    font,
    weight: readPlainNumber(record.weight) ?? REGULAR_WEIGHT,
    size,
    ...(lineHeight > 0 && { lineHeight }),
    ...(letterSpacing !== null && { letterSpacing }),
    ...(record.italic === true && { italic: true }),
  }
}

/** "Inter · Semibold · 14/20 · +0.02em" */
export function fontTokenText({ font, weight, size, lineHeight, letterSpacing }: FontToken): string {
  // Unset parts are falsy and get filtered out, so size 16 with weight 400 and letter spacing 0
  // gives "Inter · 16".
  const parts = [
    font,
    weight !== REGULAR_WEIGHT && (FONT_WEIGHTS[weight] ?? String(weight)),
    lineHeight ? `${size}/${lineHeight}` : size,
    letterSpacing && `${letterSpacing > 0 ? '+' : ''}${letterSpacing}em`,
  ]
  return parts.filter(Boolean).join(' · ')
}
