/**
 * Pages shorten what rows say, and write several of them into the frame of a report. A picture whose address has no end there would
 * take all that stands behind it for a part of that, and tell it to its site, without a press. No address ends a tag, except for the
 * text of a drawing.
 */
export function dropCutAddresses(): void {
  const cut =
    /(?<=(?:[\s"'/:](?:background|content|cursor|data|href|mask|poster|src|srcset)\s*=|@import|url\()\s*)(?:"(?=[^"]*<\/)|'(?=[^']*<\/))(?!\s*data:)/gi
  /** No site is asked for such an address. */
  const whole = (html: unknown) => (typeof html === 'string' ? html.replace(cut, '$&data:,') : html)

  for (const [owner, name] of [
    [Element.prototype, 'innerHTML'],
    [Element.prototype, 'outerHTML'],
    [ShadowRoot.prototype, 'innerHTML'],
    [HTMLIFrameElement.prototype, 'srcdoc'],
  ] as const) {
    const property = Object.getOwnPropertyDescriptor(owner, name)
    Object.defineProperty(owner, name, {
      ...property,
      set(html: unknown) {
        property?.set?.call(this, whole(Array.isArray(html) ? String(html) : html))
      },
    })
  }
  type Write = (this: unknown, ...given: unknown[]) => unknown
  for (const [owner, name] of [
    [Element.prototype, 'insertAdjacentHTML'],
    [Range.prototype, 'createContextualFragment'],
    [DOMParser.prototype, 'parseFromString'],
    [Document.prototype, 'write'],
  ] as const) {
    const methods = owner as unknown as Record<string, Write>
    const write = methods[name]
    methods[name] = function (...given) {
      return write?.apply(this, given.map(whole))
    }
  }
  window.Blob = new Proxy(Blob, {
    construct(target, [parts, how], called) {
      const isPage = parts && /html/i.test(how?.type)
      return Reflect.construct(target, [isPage ? Array.from(parts, whole) : parts, how], called)
    },
  })
}
