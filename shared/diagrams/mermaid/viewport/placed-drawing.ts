import { openDrawingLink } from '../drawing/links'
import { withOwnIds } from '../drawing/own-ids'
import { type DrawingFit, fitScale, minReadableScale, rootFontScale, type Size, withinZoom } from './fit'

export interface Point {
  readonly x: number
  readonly y: number
}

function naturalSizeOf(svg: SVGSVGElement): Size | undefined {
  const { width, height } = svg.viewBox.baseVal ?? {}
  if (width && height) return { width, height }
  const box = svg.getBBox()
  return box.width && box.height ? { width: box.width, height: box.height } : undefined
}

/** What a screen reader says: the whole as one picture, unless there are links in it. */
function nameDrawing(svg: SVGSVGElement, name: string): void {
  svg.removeAttribute('aria-labelledby')
  svg.setAttribute('aria-label', name)
  svg.setAttribute('role', svg.querySelector('a') ? 'group' : 'img')
}

/** A drawing in its place in the page, at any size. */
export class PlacedDrawing {
  zoom = 1
  readonly #natural: Size | undefined
  #fontScale = rootFontScale()

  private constructor(
    readonly svg: SVGSVGElement,
    private readonly frame: HTMLElement,
  ) {
    this.#natural = naturalSizeOf(svg)
  }

  /** Puts the first drawing of the markup, which is clean, into the holder. Nothing when it has none. */
  static in(holder: HTMLElement, frame: HTMLElement, markup: string, place: { id: string; name: string }) {
    holder.innerHTML = markup
    const svg = holder.querySelector('svg')
    if (!svg) return undefined
    withOwnIds(svg, place.id)
    nameDrawing(svg, place.name)
    svg.style.display = 'block'
    for (const press of ['click', 'auxclick'] as const) svg.addEventListener(press, openDrawingLink)
    return new PlacedDrawing(svg, frame)
  }

  get hasSize(): boolean {
    return this.#natural !== undefined
  }

  get #scaled(): Size | undefined {
    const { width, height } = this.#natural ?? {}
    return width && height ? { width: width * this.#fontScale, height: height * this.#fontScale } : undefined
  }

  /** Answers whether the page's letters have another size than before. */
  readFontScale(): boolean {
    const scale = rootFontScale()
    if (scale === this.#fontScale) return false
    this.#fontScale = scale
    return true
  }

  fitOf(room: Size, toWidth: boolean): DrawingFit {
    return fitScale(this.#scaled, room, minReadableScale(this.#fontScale), toWidth)
  }

  /** The point of the frame, by default its middle, goes on to show the same place of the drawing. */
  zoomTo(zoom: number, around: Point = this.#middle()): void {
    const before = this.svg.getBoundingClientRect()
    this.apply(withinZoom(zoom))
    const after = this.svg.getBoundingClientRect()
    if (!before.width || !before.height) return
    this.frame.scrollLeft += after.left + ((around.x - before.left) / before.width) * after.width - around.x
    this.frame.scrollTop += after.top + ((around.y - before.top) / before.height) * after.height - around.y
  }

  apply(zoom: number): void {
    this.zoom = zoom
    const size = this.#scaled
    if (!size) return
    Object.assign(this.svg.style, {
      maxWidth: 'none',
      width: `${Math.round(size.width * zoom)}px`,
      height: `${Math.round(size.height * zoom)}px`,
    })
  }

  #middle(): Point {
    const { left, top, width, height } = this.frame.getBoundingClientRect()
    return { x: left + width / 2, y: top + height / 2 }
  }
}
