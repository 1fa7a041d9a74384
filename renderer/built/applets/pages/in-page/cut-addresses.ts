/**
 * Pages shorten what rows say. A picture whose address has lost its end by that would take all that the page shows behind it for a
 * part of the address, and tell it to that site as soon as the page is written. No address ends a tag, except a drawing's own text.
 */
export function dropCutAddresses(): void {
  const cut =
    /(?<=[\s"'/:](?:background|cursor|href|mask|poster|src|srcset)\s*)=(?=\s*(?:"(?!\s*data:)[^"]*?<\/|'(?!\s*data:)[^']*?<\/))/gi
  const whole = (html: unknown) => html && String(html).replace(cut, ' data-cut=')
  for (const name of ['innerHTML', 'outerHTML'] as const) {
    const property = Object.getOwnPropertyDescriptor(Element.prototype, name)
    Object.defineProperty(Element.prototype, name, {
      ...property,
      set(this: Element, html: unknown) {
        property?.set?.call(this, whole(html))
      },
    })
  }
  const { insertAdjacentHTML } = Element.prototype
  Element.prototype.insertAdjacentHTML = function (place, html) {
    insertAdjacentHTML.call(this, place, String(whole(html)))
  }
}
