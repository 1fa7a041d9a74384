import rough from 'roughjs'

const SHAPES = 'rect, circle, ellipse, line, polyline, polygon, path'
const NOT_REDRAWN = 'defs *, clipPath *, marker *, pattern *, .marker, [stroke="none"], [stroke="transparent"]'

/** Without a fixed seed the lines would wobble whenever a new piece of the text arrives. */
const OPTIONS = { seed: 7, roughness: 0.9, bowing: 0.8, preserveVertices: true }

const OF_LINES = [
  'stroke',
  'stroke-width',
  'stroke-dasharray',
  'stroke-opacity',
  'opacity',
  'transform',
  'style',
  'class',
]

function outlineOf(shape: Element) {
  const generator = rough.generator()
  const number = (name: string) => Number.parseFloat(shape.getAttribute(name) ?? '') || 0
  const points = () => {
    const numbers = (shape.getAttribute('points') ?? '').match(/-?[\d.]+(?:e-?\d+)?/g)?.map(Number) ?? []
    return numbers.flatMap((x, index): [number, number][] => (index % 2 ? [] : [[x, numbers[index + 1] ?? 0]]))
  }
  switch (shape.localName) {
    case 'rect':
      return generator.rectangle(number('x'), number('y'), number('width'), number('height'), OPTIONS)
    case 'circle':
      return generator.circle(number('cx'), number('cy'), number('r') * 2, OPTIONS)
    case 'ellipse':
      return generator.ellipse(number('cx'), number('cy'), number('rx') * 2, number('ry') * 2, OPTIONS)
    case 'line':
      return generator.line(number('x1'), number('y1'), number('x2'), number('y2'), OPTIONS)
    case 'polyline':
      return generator.linearPath(points(), OPTIONS)
    case 'polygon':
      return generator.polygon(points(), OPTIONS)
    default:
      return generator.path(shape.getAttribute('d') ?? '', OPTIONS)
  }
}

/** Redraws every outline as if by hand. What fills the shapes, and all words, stay. */
export function redrawByHand(svg: string): string {
  const holder = new DOMParser().parseFromString(svg, 'text/html').body
  for (const shape of holder.querySelectorAll(SHAPES)) {
    if (shape.matches(NOT_REDRAWN)) continue
    const d = rough
      .generator()
      .toPaths(outlineOf(shape))
      .map((path) => path.d)
      .join(' ')
    if (!d.trim()) continue
    const outline = document.createElementNS(shape.namespaceURI, 'path')
    for (const name of OF_LINES) {
      const value = shape.getAttribute(name)
      if (value !== null) outline.setAttribute(name, value)
    }
    outline.setAttribute('d', d)
    outline.setAttribute('fill', 'none')
    shape.after(outline)
    shape.setAttribute('stroke', 'none')
  }
  return holder.innerHTML
}
