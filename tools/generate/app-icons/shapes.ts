// Path data for the drawings. Filled shapes that overlap have to run the same way round, or the overlap stays empty.
import { numberText } from '@quendal/icons/app-icons/markup'
import svgpath from 'svgpath'
import { type Shape, setIcons } from '../icons/sources'

const path = (texts: TemplateStringsArray, ...numbers: number[]) =>
  String.raw(texts, ...numbers.map((number) => numberText(number)))

/** A rounded rectangle, clockwise. */
export function rr(x: number, y: number, w: number, h: number, r: number): string {
  const corner = (dx: number, dy: number) => path`a${r} ${r} 0 0 1 ${dx} ${dy}`
  const [across, down] = [w - 2 * r, h - 2 * r]
  return [
    path`M${x + r} ${y}h${across}` + corner(r, r),
    path`v${down}` + corner(-r, r),
    path`h${-across}` + corner(-r, -r),
    path`v${-down}` + corner(r, -r),
    'z',
  ].join('')
}

/** A circle, counter-clockwise. */
export function circ(cx: number, cy: number, r: number): string {
  return path`M${cx} ${cy - r}a${r} ${r} 0 1 0 0 ${2 * r}a${r} ${r} 0 1 0 0 ${-2 * r}z`
}

function pathOf([tag, attributes]: Shape): string {
  const number = (name: string) => Number(attributes[name] ?? 0)
  switch (tag) {
    case 'path':
      // Joined to another path, a relative first move would start where that one ends.
      return svgpath(attributes.d ?? '')
        .abs()
        .unshort()
        .toString()
    case 'circle':
      return circ(number('cx'), number('cy'), number('r'))
    case 'rect':
      return rr(number('x'), number('y'), number('width'), number('height'), number('rx'))
    case 'line':
      return path`M${number('x1')} ${number('y1')}L${number('x2')} ${number('y2')}`
    default:
      throw new Error(`A <${tag}> of the icon set cannot be traced.`)
  }
}

const SET = setIcons()

/** An icon of the outline set, or those of its shapes whose places are given. */
export function traced(name: string, ...places: number[]): string {
  const shapes = SET.find(({ aliases }) => aliases.includes(name))?.shapes
  if (!shapes || places.some((place) => place >= shapes.length)) throw new Error(`The icon set has no such "${name}".`)
  return shapes
    .filter((_, place) => places.length === 0 || places.includes(place))
    .map(pathOf)
    .join('')
}

/** Without the binary remainders that computed lengths carry. */
export function tidied(data: string): string {
  const parsed = svgpath(data)
  if (parsed.err) throw new Error(`${parsed.err}: ${data}`)
  return parsed.round(3).toString()
}
