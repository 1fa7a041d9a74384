/*
 * Reads a stored shadow into a list of layers for light and one for dark, and writes such a list
 * as CSS or as a short summary. Reading is all or nothing: one layer without a readable color
 * refuses the token.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import { readPlainNumber } from '../readers'
import { readHexColor } from './color'
import { readTokenRecord } from './token-record'

export interface ShadowLayer {
  readonly x: number
  readonly y: number
  readonly blur: number
  readonly spread: number
  readonly color: string
  readonly inset?: true
}

/** Each list holds at least one layer. */
export interface ShadowToken {
  readonly light: readonly ShadowLayer[]
  readonly dark: readonly ShadowLayer[]
}

export function readShadowToken(value: unknown): ShadowToken | null {
  const record = readTokenRecord(value)
  if (!record) return null
  // A record with neither key is itself the light shadow, as one layer or as a list under
  // `layers`. With `dark` alone, light is undefined and the token is refused.
  const light = readLayers('light' in record || 'dark' in record ? record.light : record)
  // A missing dark shares the very array of light. A dark that is present but unreadable, such as
  // {}, gives null and refuses the token.
  const dark = record.dark === undefined || record.dark === null ? light : readLayers(record.dark)
  return light && dark && { light, dark }
}

/** The layers as the value of `box-shadow`. */
export function shadowCss(layers: readonly ShadowLayer[]): string {
  return layers
    .map(
      ({ inset, x, y, blur, spread, color }) => `${inset ? 'inset ' : ''}${x}px ${y}px ${blur}px ${spread}px ${color}`,
    )
    .join(', ')
}

export function shadowSummary(layers: readonly ShadowLayer[]): string {
  const [first] = layers
  return first && layers.length === 1 ? `${first.y}px · ${first.blur}px blur` : `${layers.length} layers`
}

function readLayers(value: unknown): ShadowLayer[] | null {
  if (!isRecord(value)) return null
  const layers = (Array.isArray(value.layers) ? value.layers : [value]).map(readLayer)
  return layers.length > 0 && layers.every((layer) => layer !== null) ? layers : null
}

function readLayer(value: unknown): ShadowLayer | null {
  if (!isRecord(value)) return null
  const color = readHexColor(value.color)
  if (!color) return null
  // Only the color is required; a length that is missing or unreadable counts as 0.
  const length = (name: string) => readPlainNumber(value[name]) ?? 0
  const layer = { x: length('x'), y: length('y'), blur: length('blur'), spread: length('spread'), color }
  return value.inset === true ? { ...layer, inset: true } : layer
}
