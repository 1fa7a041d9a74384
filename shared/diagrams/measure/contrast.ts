import { channelsOf } from '@quendal/kit/color'

type Color = readonly [red: number, green: number, blue: number, alpha: number]

let canvas: CanvasRenderingContext2D | null | undefined

/** In whatever form the browser writes it. */
function colorIn(text: string): Color | undefined {
  canvas ??= document.createElement('canvas').getContext('2d', { willReadFrequently: true })
  if (!canvas || !text || text === 'none' || text.startsWith('url(')) return undefined
  canvas.clearRect(0, 0, 1, 1)
  canvas.fillStyle = text
  canvas.fillRect(0, 0, 1, 1)
  const [red = 0, green = 0, blue = 0, alpha = 0] = canvas.getImageData(0, 0, 1, 1).data
  return [red, green, blue, alpha / 255]
}

function luminance([red, green, blue]: readonly number[]): number {
  const linear = [red, green, blue].map((channel = 0) => {
    const part = channel / 255
    return part <= 0.03928 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  const [r = 0, g = 0, b = 0] = linear
  return 0.2126 * r + 0.7152 * g + 0.0722 * b
}

export function contrastRatio(one: readonly number[], other: readonly number[]): number {
  const [light = 0, dark = 0] = [luminance(one), luminance(other)].toSorted((a, b) => b - a)
  return Math.round(((light + 0.05) / (dark + 0.05)) * 100) / 100
}

const SHAPES = 'rect, path, polygon, circle, ellipse'
const OPAQUE = 0.9

/** The shape of a drawing that a text stands on: the last one before it in its own group. */
function shapeBehind(element: Element): Color | undefined {
  for (let group = element.closest('g'); group; group = group.parentElement?.closest('g') ?? null) {
    const behind = [...group.querySelectorAll(SHAPES)].filter(
      (shape) => shape.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING,
    )
    const { left, right, top, bottom } = element.getBoundingClientRect()
    const [x, y] = [(left + right) / 2, (top + bottom) / 2]
    for (const shape of behind.reverse()) {
      const box = shape.getBoundingClientRect()
      const isUnder = box.left <= x && x <= box.right && box.top <= y && y <= box.bottom
      const color = isUnder ? colorIn(getComputedStyle(shape).fill) : undefined
      if (color && color[3] >= OPAQUE) return color
    }
  }
  return undefined
}

function backgroundOf(element: Element): Color | undefined {
  for (let around: Element | null = element; around; around = around.parentElement) {
    const color = colorIn(getComputedStyle(around).backgroundColor)
    if (color && color[3] >= OPAQUE) return color
    if (around instanceof SVGElement) {
      const shape = shapeBehind(around)
      if (shape) return shape
    }
  }
  return [...channelsOf('#ffffff'), 1] as unknown as Color
}

/** Between a text and what is behind it; nothing for a text that is partly seen through. */
export function contrastOf(element: Element): number | undefined {
  const { color, fill } = getComputedStyle(element)
  const ink = colorIn(element instanceof SVGElement ? fill : color)
  const background = ink && ink[3] >= OPAQUE ? backgroundOf(element) : undefined
  return ink && background ? contrastRatio(ink, background) : undefined
}
