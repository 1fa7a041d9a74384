/*
 * Works out how strongly a text stands out from what is painted behind it. A one-pixel canvas
 * turns any CSS colour into channels and alpha, and its context is made on first use and then
 * shared by later calls. The search for a background climbs from the text through its ancestors,
 * and inside a drawing it also looks at the shapes that come earlier.
 */
import { type Channels, channelsOf, contrastOf } from '@quendal/kit/color'

interface Color {
  readonly channels: Channels
  readonly alpha: number
}

let canvas: CanvasRenderingContext2D | null | undefined

/** In whatever form the browser writes it. */
function colorIn(text: string): Color | undefined {
  canvas ??= document.createElement('canvas').getContext('2d', { willReadFrequently: true })
  if (!canvas || !text || text === 'none' || text.startsWith('url(')) return undefined
  // The pixel still holds the last colour, and a partly transparent one would blend with it and
  // read as opaque.
  canvas.clearRect(0, 0, 1, 1)
  canvas.fillStyle = text
  canvas.fillRect(0, 0, 1, 1)
  const [red = 0, green = 0, blue = 0, alpha = 0] = canvas.getImageData(0, 0, 1, 1).data
  return { channels: [red, green, blue], alpha: alpha / 255 }
}

const SHAPES = 'rect, path, polygon, circle, ellipse'
const OPAQUE = 0.9

/** The shape of a drawing that a text stands on: the last one before it in its own group. */
function shapeBehind(element: Element): Color | undefined {
  for (let group = element.closest('g'); group; group = group.parentElement?.closest('g') ?? null) {
    // The bitmask is non-zero when the text comes after the shape, so a shape painted later is
    // left out.
    const behind = [...group.querySelectorAll(SHAPES)].filter(
      (shape) => shape.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING,
    )
    const { left, right, top, bottom } = element.getBoundingClientRect()
    const [x, y] = [(left + right) / 2, (top + bottom) / 2]
    // Document order is painting order, so going backwards meets the topmost shape first.
    for (const shape of behind.reverse()) {
      const box = shape.getBoundingClientRect()
      const isUnder = box.left <= x && x <= box.right && box.top <= y && y <= box.bottom
      const color = isUnder ? colorIn(getComputedStyle(shape).fill) : undefined
      if (color && color.alpha >= OPAQUE) return color
    }
  }
  return undefined
}

function backgroundOf(element: Element): Color | undefined {
  for (let around: Element | null = element; around; around = around.parentElement) {
    const color = colorIn(getComputedStyle(around).backgroundColor)
    if (color && color.alpha >= OPAQUE) return color
    if (around instanceof SVGElement) {
      const shape = shapeBehind(around)
      if (shape) return shape
    }
  }
  // With no opaque colour up to the root, the page counts as white.
  return { channels: channelsOf('#ffffff'), alpha: 1 }
}

/** Between a text and what is behind it; nothing for a text that is partly seen through. */
export function textContrast(element: Element): number | undefined {
  const { color, fill } = getComputedStyle(element)
  const ink = colorIn(element instanceof SVGElement ? fill : color)
  const background = ink && ink.alpha >= OPAQUE ? backgroundOf(element) : undefined
  return ink && background ? Math.round(contrastOf(ink.channels, background.channels) * 100) / 100 : undefined
}
