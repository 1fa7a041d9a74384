/*
 * Measures an element with a function that the caller brings, and draws the element into a PNG.
 * Both checks come before any work, then the measuring, and only after that is the capture engine
 * loaded and the picture taken. Whatever throws on the way rejects the whole call, so there is no
 * half-filled inspection.
 */
import { loadCaptureEngine } from '@quendal/print/capture'
import type { RenderOptions } from '@quendal/print/capture/render-element'
import type { Measurements } from '../measure'

export type Measure = (element: Element, options?: unknown) => Measurements | Promise<Measurements>

export interface InspectOptions {
  readonly measureOptions?: unknown
  readonly pixelRatio?: number
  readonly render?: RenderOptions
  readonly backgroundColor?: string
}

export interface Inspection {
  /** Nothing where there is only the text. */
  readonly png: Blob | null
  readonly measurements: Measurements
  /** Of the picture, in its own pixels. */
  readonly image: { readonly width: number; readonly height: number; readonly pixelRatio: number }
}

/**
 * Caps only the default: a screen with a ratio of 3 is drawn at 2, while a `pixelRatio` from the
 * caller is used as it is.
 */
const MOST_PIXELS = 2

/** The first colour that isn't seen through, from the element outwards. */
function backgroundBehind(element: Element): string {
  for (let around: Element | null = element; around; around = around.parentElement) {
    const { backgroundColor } = getComputedStyle(around)
    if (backgroundColor && backgroundColor !== 'transparent' && !/[,/]\s*0(?:\.0+)?%?\s*\)$/.test(backgroundColor)) {
      return backgroundColor
    }
  }
  return '#ffffff'
}

/** Measures and photographs what an element shows. */
export async function inspectElement(
  element: HTMLElement,
  { measure, ...options }: InspectOptions & { readonly measure?: Measure },
): Promise<Inspection> {
  if (!measure) {
    throw new Error(
      'inspect: pass `measure` (the measurement script from @quendal/diagrams/measure) in the options; Brivel does not bundle it.',
    )
  }
  if (!element.isConnected)
    throw new Error('inspect: the element is not in the document, so it has no layout to measure.')
  const measurements = await measure(element, options.measureOptions)
  // Taken after the measuring, so the picture gets the size that the element has by then.
  const box = element.getBoundingClientRect()
  const { pixelRatio = Math.min(window.devicePixelRatio || 1, MOST_PIXELS), render, backgroundColor } = options
  const { renderElement, canvasToBlob } = await loadCaptureEngine()
  // `render` is spread first, so it can't override the size, ratio or background set here. A box
  // 300.2 wide becomes 301, and one without height still gets 1 pixel.
  const canvas = await renderElement(element, {
    ...render,
    pixelRatio,
    width: Math.max(1, Math.ceil(box.width)),
    height: Math.max(1, Math.ceil(box.height)),
    backgroundColor: backgroundColor ?? backgroundBehind(element),
  })
  const png = await canvasToBlob(canvas, 'image/png')
  if (png.size === 0) throw new Error('inspect: the picture came out empty.')
  return { png, measurements, image: { width: canvas.width, height: canvas.height, pixelRatio } }
}
