import type { Channels } from '@quendal/kit/color'

export interface Color {
  readonly channels: Channels
  /** From 0 to 1. */
  readonly alpha: number
}

export const WHITE: Color = { channels: [255, 255, 255], alpha: 1 }

export const isOpaque = ({ alpha }: Color): boolean => alpha >= 0.999

export type ColorReader = (text: string) => Color | undefined

/** Reads colours as the engine does, by painting a dot. Nothing where it cannot paint. */
export function colorReader(page: Document): ColorReader | undefined {
  const canvas = page.createElement('canvas')
  canvas.width = 1
  canvas.height = 1
  const context = canvas.getContext('2d', { willReadFrequently: true })
  if (!context) return undefined
  const known = new Map<string, Color | undefined>()

  function read(text: string): Color | undefined {
    if (!context) return undefined
    context.clearRect(0, 0, 1, 1)
    context.fillStyle = '#010203'
    context.fillStyle = text
    context.fillRect(0, 0, 1, 1)
    const [red = 0, green = 0, blue = 0, alpha = 0] = context.getImageData(0, 0, 1, 1).data
    return { channels: [red, green, blue], alpha: alpha / 255 }
  }
  return (text) => {
    if (!known.has(text)) known.set(text, read(text))
    return known.get(text)
  }
}

/** What is seen of a colour that lies over an opaque one. */
export function over({ channels, alpha }: Color, behind: Color): Color {
  const mixed = channels.map((channel, index) => channel * alpha + (behind.channels[index] ?? 0) * (1 - alpha))
  const [red = 0, green = 0, blue = 0] = mixed
  return { channels: [red, green, blue], alpha: 1 }
}

const BRACKETS = String.raw`\((?:[^()]|\((?:[^()]|\([^()]*\))*\))*\)`
const COLORS = new RegExp(
  String.raw`\b(?:rgba?|hsla?|oklch|oklab|lab|lch|color|color-mix)${BRACKETS}|#[\da-f]{3,8}\b|\btransparent\b`,
  'gi',
)

/** The colours that are written in a gradient. */
export const colorsIn = (css: string): string[] => css.match(COLORS) ?? []
