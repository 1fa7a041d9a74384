import { contrastOf } from '@quendal/kit/color'
import { type Color, colorIn } from '../../measure/contrast'

/** Without any of these, a text leaves all looks to the theme. */
const STYLED = /style|classDef|themeVariables/i

const LEAST_CONTRAST = 1.5
const LEAST_OPACITY = 0.3
const LEAST_PX = 5
const OPAQUE = 0.9

const SHAPES = 'rect, path, polygon, circle, ellipse'
const BLACK: Color = { channels: [0, 0, 0], alpha: 1 }
const WHITE: Color = { channels: [255, 255, 255], alpha: 1 }

const contrastBetween = (one: Color, other: Color) => contrastOf(one.channels, other.channels)
const fillOf = (element: Element) => element.closest('[fill]')?.getAttribute('fill') ?? ''

function opaqueColor(fill: string): Color | undefined {
  const color = CSS.supports('color', fill) ? colorIn(fill) : undefined
  return color && color.alpha >= OPAQUE ? color : undefined
}

/** All that they hold stands on their shape. Elsewhere, a shape before some words may lie beside them. */
const BOXES = '.node, .edgeLabel, .cluster'

/** What the words stand on: their box, or the page where that is seen through. */
function groundOf(words: Element, page: Color): Color | undefined {
  const box = words.closest(BOXES)
  if (!box) return undefined
  const shapes = [...box.querySelectorAll(SHAPES)].filter(
    (shape) => shape.compareDocumentPosition(words) & Node.DOCUMENT_POSITION_FOLLOWING,
  )
  return shapes.flatMap((shape) => opaqueColor(fillOf(shape)) ?? []).at(-1) ?? page
}

/**
 * The drawing without looks that hide its words. Whoever copies an answer has them too, and would send on what they have not
 * seen.
 */
export function withSeenWords(svg: string, source: string, theme: string): string {
  if (!STYLED.test(source)) return svg
  const { body } = new DOMParser().parseFromString(svg, 'text/html')
  for (const element of body.querySelectorAll('[opacity], [fill-opacity], [font-size]')) {
    const least = { opacity: LEAST_OPACITY, 'fill-opacity': LEAST_OPACITY, 'font-size': LEAST_PX }
    for (const [name, value] of Object.entries(least)) {
      if (Number.parseFloat(element.getAttribute(name) ?? '') < value) element.removeAttribute(name)
    }
  }
  const page = theme === 'dark' ? BLACK : WHITE
  for (const words of body.querySelectorAll('text')) {
    const ground = groundOf(words, page)
    const ink = opaqueColor(fillOf(words))
    if (!ground || (ink && contrastBetween(ink, ground) >= LEAST_CONTRAST)) continue
    const isOnLight = contrastBetween(BLACK, ground) > contrastBetween(WHITE, ground)
    words.setAttribute('fill', isOnLight ? '#000000' : '#ffffff')
  }
  return body.innerHTML
}
