const REFERENCES = ['aria-labelledby', 'aria-describedby']

/**
 * Gives the drawing ids of its own. In a page, the same id twice means the first of the two, and a drawing would lose its
 * arrowheads with the one that holds them.
 */
export function withOwnIds(svg: Element, prefix: string): void {
  const elements = [svg, ...svg.querySelectorAll('*')]
  const ids = new Set(elements.map(({ id }) => id).filter(Boolean))
  if (ids.size === 0) return
  const own = (id: string) => (ids.has(id) ? `${prefix}-${id}` : id)
  const inText = (text: string) => text.replace(/#([\w.:-]+)/g, (_, id: string) => `#${own(id)}`)
  for (const element of elements) {
    if (element.id) element.id = own(element.id)
    for (const { name, value } of [...element.attributes]) {
      if (REFERENCES.includes(name)) element.setAttribute(name, value.split(/\s+/).map(own).join(' '))
      else if (value.includes('url(') || (/^(?:xlink:)?href$/.test(name) && value.startsWith('#'))) {
        element.setAttribute(name, inText(value))
      }
    }
    if (element.localName === 'style') element.textContent = inText(element.textContent)
  }
}
