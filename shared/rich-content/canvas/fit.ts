// How an artifact adapts to the canvas that it is drawn in. Null stands for a place outside of any canvas.
import { type CanvasPresentation, useCanvasPresentation } from './presentation'

type Presentation = CanvasPresentation | null

/** Below it, the words of a drawn graph can't be read any more. */
export const READABLE_ZOOM = 0.72

const LEAST_CHART_HEIGHT = 340
/** Its title and its legend. */
const AROUND_CHART = 120
const UPRIGHT_CHART = 1.25
const FLAT_CHART = 9 / 16
const LEAST_WIDE = 640
const LEAST_ROOMY = 768
const RANK_TOLERANCE = 8
const CENTRING_SLACK = 0.5

export function presentationAxis(presentation: Presentation): 'vertical' | 'horizontal' {
  const { orientation, isNarrow = false } = presentation ?? {}
  const isUpright = orientation ? orientation === 'portrait' : isNarrow
  return isUpright ? 'vertical' : 'horizontal'
}

export type CanvasFit = 'outside' | 'narrow' | 'wide' | 'tight'

export function canvasFitOf(presentation: Presentation): CanvasFit {
  if (!presentation) return 'outside'
  const { isNarrow, isFullscreen, width } = presentation
  if (isNarrow) return 'narrow'
  // A canvas that hasn't been measured yet has no width.
  return !isFullscreen && width > 0 && width < LEAST_ROOMY ? 'tight' : 'wide'
}

export const useCanvasFit = (): CanvasFit => canvasFitOf(useCanvasPresentation())

export const isVerticalPresentation = (presentation: Presentation): boolean =>
  presentation !== null && presentationAxis(presentation) === 'vertical'

export const isVerticalLayout = isVerticalPresentation

export const isWideHorizontalPresentation = (presentation: Presentation): boolean =>
  presentation !== null &&
  presentationAxis(presentation) === 'horizontal' &&
  !presentation.isNarrow &&
  presentation.width >= LEAST_WIDE

export const canvasLayoutAxis = (presentation: Presentation): 'horizontal' | 'vertical' =>
  isWideHorizontalPresentation(presentation) ? 'horizontal' : 'vertical'

/** Where a list beside the content goes; null leaves it to the view. */
export function listPlacement(presentation: Presentation): 'side' | 'toggle' | null {
  if (!presentation) return null
  return isWideHorizontalPresentation(presentation) ? 'side' : 'toggle'
}

/** The same for a strip of thumbnails. */
export function stripPlacement(presentation: Presentation): 'side' | 'below' | null {
  if (!presentation) return null
  return isWideHorizontalPresentation(presentation) ? 'side' : 'below'
}

/** Whether two things stand side by side: as the person has chosen, else as it was written, else where there is room. */
export function resolveSideBySide(
  chosen: boolean | null | undefined,
  authored: boolean,
  isExplicit: boolean,
  presentation: Presentation,
): boolean {
  if (chosen !== null && chosen !== undefined) return chosen
  return isExplicit || !presentation ? authored : isWideHorizontalPresentation(presentation)
}

export interface Size {
  readonly width: number
  readonly height: number
}

/** By how much the content is scaled to fill the box; 0 while one of them has no size. */
export function fitScale(content: Size, box: Size): number {
  if (!(box.width > 0 && content.width > 0 && content.height > 0)) return 0
  const byWidth = box.width / content.width
  return box.height > 0 ? Math.min(byWidth, box.height / content.height) : byWidth
}

export interface ChartFrame {
  readonly height: number
  readonly legend: 'bottom' | 'right'
  readonly horizontalBars: boolean
}

export function chartFrameForPresentation(presentation: Presentation, chartType: string): ChartFrame | null {
  if (!presentation) return null
  const { width, height, isNarrow } = presentation
  const isVertical = isVerticalPresentation(presentation)
  const isCompact = isVertical || isNarrow
  const most = Math.max(LEAST_CHART_HEIGHT, height - AROUND_CHART)
  const natural = width * (isCompact ? UPRIGHT_CHART : FLAT_CHART)
  return {
    height: Math.round(Math.min(most, Math.max(LEAST_CHART_HEIGHT, natural))),
    legend: isCompact ? 'bottom' : 'right',
    horizontalBars: isVertical && chartType === 'bar',
  }
}

export interface Box extends Size {
  readonly x: number
  readonly y: number
}

export interface VerticalViewportInputs extends Size {
  readonly presentation: Presentation
  /** Of the whole graph. */
  readonly bounds: Box
  /** Of the boxes that it begins with. */
  readonly firstRank?: Box | null
  readonly minZoom: number
  readonly maxZoom: number
  /** On each side, as a part of the viewport. */
  readonly padding: number
  readonly readableZoom?: number
  /** At which the whole graph is seen. */
  readonly containedZoom: number
}

/** Where an upright canvas opens a graph whose words could not be read as a whole: at its top. Null if they can. */
export function verticalReadableViewport(
  inputs: VerticalViewportInputs,
): { readonly zoom: number; readonly x: number; readonly y: number } | null {
  const { presentation, bounds, width, height, minZoom, maxZoom, padding, containedZoom } = inputs
  const { readableZoom = READABLE_ZOOM } = inputs
  if (!isVerticalPresentation(presentation) || !(width > 0 && height > 0 && bounds.width > 0)) return null
  const usable = width * (1 - 2 * padding)
  const zoom = Math.min(maxZoom, Math.max(minZoom, usable / bounds.width, readableZoom))
  if (zoom <= containedZoom) return null

  const y = height * padding - bounds.y * zoom
  if (bounds.width * zoom <= usable + CENTRING_SLACK) {
    return { zoom, x: width / 2 - (bounds.x + bounds.width / 2) * zoom, y }
  }
  const first = inputs.firstRank ?? bounds
  const fromLeft = width * padding - first.x * zoom
  const fromRight = width * (1 - padding) - (bounds.x + bounds.width) * zoom
  return { zoom, x: Math.max(fromLeft, fromRight), y }
}

const rightOf = ({ x, width }: Box) => x + width
const bottomOf = ({ y, height }: Box) => y + height

// A graph may have more boxes than a call can take arguments.
const least = (values: readonly number[]) =>
  values.reduce((one, other) => Math.min(one, other), Number.POSITIVE_INFINITY)
const most = (values: readonly number[]) => -least(values.map((value) => -value))

function boundsOf(boxes: readonly Box[]): Box | null {
  if (boxes.length === 0) return null
  const [x, y] = [least(boxes.map((box) => box.x)), least(boxes.map((box) => box.y))]
  return { x, y, width: most(boxes.map(rightOf)) - x, height: most(boxes.map(bottomOf)) - y }
}

/** Of the boxes in the first row. */
export function topRankBounds(boxes: readonly Box[], tolerance = RANK_TOLERANCE): Box | null {
  const top = least(boxes.map(({ y }) => y))
  return boundsOf(boxes.filter(({ y }) => y <= top + tolerance))
}

/** Of the boxes in the outermost column. */
export function sideRankBounds(boxes: readonly Box[], side: 'left' | 'right', tolerance = RANK_TOLERANCE): Box | null {
  if (side === 'left') {
    const left = least(boxes.map(({ x }) => x))
    return boundsOf(boxes.filter(({ x }) => x <= left + tolerance))
  }
  const right = most(boxes.map(rightOf))
  return boundsOf(boxes.filter((box) => rightOf(box) >= right - tolerance))
}
