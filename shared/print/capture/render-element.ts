import type { Options } from 'html-to-image/lib/types'
import { withDrawableCopy } from './drawable-copy'

export type RenderOptions = Omit<Options, 'fetchRequestInit'>

/** Variables of the style sheets, second names of what has a side of its own, and what a still picture doesn't show. */
const NOT_DRAWN = /^(?:--|animation|transition|scroll|overscroll|view-transition)|(?:^|-)(?:block|inline)(?:-|$)/

/**
 * What the copy of each element says of its looks. WebKit lists hundreds of variables among them: with all of it, a
 * picture of an org chart would hold the page for a minute.
 */
const drawnProperties = () => [...getComputedStyle(document.documentElement)].filter((name) => !NOT_DRAWN.test(name))

/** The element as the browser itself draws it into a picture. */
export async function renderElement(
  element: HTMLElement,
  { backgroundColor, style, pixelRatio = devicePixelRatio, ...options }: RenderOptions = {},
): Promise<HTMLCanvasElement> {
  const { toCanvas } = await import('html-to-image')
  const includeStyleProperties = drawnProperties()
  const drawn = await withDrawableCopy(element, pixelRatio, async (target) => {
    // The element's own margin would move it out of the picture.
    const draw = () =>
      toCanvas(target, { includeStyleProperties, ...options, pixelRatio, style: { margin: '0', ...style } })
    const first = await draw()
    // WebKit draws images and canvases within a picture only once it has decoded them: from the second time on.
    return target.querySelector('img, canvas, video, image') ? draw() : first
  })
  return backgroundColor ? onPaper(drawn, backgroundColor) : drawn
}

/** Given to the library, the colour would replace the element's own. */
function onPaper(drawn: HTMLCanvasElement, color: string): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width: drawn.width, height: drawn.height })
  const drawing = canvas.getContext('2d')
  if (!drawing) return drawn
  drawing.fillStyle = color
  drawing.fillRect(0, 0, canvas.width, canvas.height)
  drawing.drawImage(drawn, 0, 0)
  return canvas
}

/** The same as the address of a PNG. */
export async function renderElementToDataUrl(element: HTMLElement, options?: RenderOptions): Promise<string> {
  return (await renderElement(element, options)).toDataURL('image/png')
}
