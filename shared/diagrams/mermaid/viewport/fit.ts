import { READABLE_ZOOM } from '@quendal/rich-content/canvas/fit'

export interface Size {
  readonly width: number
  readonly height: number
}

const MIN_ZOOM = 0.1
const MAX_ZOOM = 8

/** How much larger than usual the page's letters are, where somebody has set their size for the whole page. */
export function rootFontScale(): number {
  const root = document.documentElement
  // It may be set in per cent, and only the engine knows of what.
  const scale = root.style.fontSize ? Number.parseFloat(getComputedStyle(root).fontSize) / 16 : 1
  return Number.isFinite(scale) && scale > 0 ? scale : 1
}

/** Below it, words in a drawing can't be read any more. */
export const minReadableScale = (fontScale: number): number => READABLE_ZOOM / Math.max(fontScale, 1)

export interface DrawingFit {
  readonly scale: number
  /** All of the drawing shows. */
  readonly whole: boolean
}

/** The scale at which the drawing is shown first: never enlarged, and whole as long as it can be read. */
export function fitScale(natural: Size | undefined, frame: Size, floor: number, toWidth = false): DrawingFit {
  if (!natural?.width || !natural.height || !(frame.width > 0) || !(frame.height > 0)) return { scale: 1, whole: true }
  const ofWidth = frame.width / natural.width
  const whole = Math.min(1, ofWidth, frame.height / natural.height)
  if (whole >= floor) return { scale: whole, whole: true }
  return { scale: Math.min(1, toWidth ? ofWidth : Math.max(floor, ofWidth)), whole: false }
}

interface FrameChange {
  readonly previous: Size | undefined
  readonly next: Size
  readonly fillHeight: boolean
  /** The person has zoomed or moved the drawing. */
  readonly userAdjusted: boolean
  /** A drawing came before its frame was measured. */
  readonly fitPending: boolean
}

export function shouldRefit({ previous, next, fillHeight, userAdjusted, fitPending }: FrameChange): boolean {
  if (userAdjusted) return false
  if (fitPending || !previous || previous.width !== next.width) return true
  return fillHeight && previous.height !== next.height
}

export const withinZoom = (zoom: number): number => Math.min(MAX_ZOOM, Math.max(MIN_ZOOM, zoom))

/** Which moves of a finger the page keeps for itself: those for which the frame has nothing to scroll. */
export function touchActionFor({ x, y }: { readonly x: boolean; readonly y: boolean }): string {
  if (x && y) return 'none'
  return [x ? '' : 'pan-x', y ? '' : 'pan-y'].join(' ').trim()
}
