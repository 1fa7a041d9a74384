/**
 * Rows come to the page with unseen `joiners` in what could run there. Whoever copies a piece of code out of one, by keys or by
 * the page's own "Copy", gets it without them: no other program would understand it. So does a frame in which the page shows a
 * mail or another page: what runs there reaches nothing of this one. What the page itself gets back, as from a drag that ends in
 * it, has them again.
 */
export function handOnAsWritten(page: Document, joiners: string): void {
  const asWritten = (text: unknown) => String(text).replaceAll(joiners, '')
  function handing() {
    /** What the page was told, by how it was written. */
    const told = new Map<string, string>()
    return {
      on(text: unknown): string {
        const written = asWritten(text)
        if (String(text) !== written) told.set(written, String(text))
        return written
      },
      /** It may come back among other words. */
      back(text: string): string {
        const places = new Set<number>()
        for (const [written, own] of told) {
          for (let start = text.indexOf(written); start >= 0; start = text.indexOf(written, start + 1)) {
            let place = start
            for (const part of own.split(joiners).slice(0, -1)) {
              place += part.length
              places.add(place)
            }
          }
        }
        const parts = [0, ...[...places].sort((one, other) => one - other)]
        return parts.map((place, at) => text.slice(place, parts[at + 1])).join(joiners)
      },
    }
  }
  const words = handing()
  const { setData, getData } = DataTransfer.prototype
  DataTransfer.prototype.setData = function (type, text) {
    setData.call(this, type, words.on(text))
  }
  DataTransfer.prototype.getData = function (type) {
    return words.back(getData.call(this, type))
  }
  const srcdoc = Object.getOwnPropertyDescriptor(HTMLIFrameElement.prototype, 'srcdoc')
  Object.defineProperty(HTMLIFrameElement.prototype, 'srcdoc', {
    ...srcdoc,
    set(html: unknown) {
      srcdoc?.set?.call(this, asWritten(html))
    },
  })
  const { clipboard } = navigator
  const writeText = clipboard?.writeText
  if (writeText) clipboard.writeText = (text) => writeText.call(clipboard, asWritten(text))

  /** The page encodes what it shows as a picture or writes into a link. */
  function encodeAsWritten(
    encode: 'btoa' | 'encodeURIComponent',
    decode: 'atob' | 'decodeURIComponent',
    texts = words,
  ) {
    const { [encode]: encoded, [decode]: decoded } = window
    window[encode] = (value: unknown) => encoded(texts.on(value))
    window[decode] = (code) => texts.back(decoded(code))
  }
  encodeAsWritten('encodeURIComponent', 'decodeURIComponent')
  // What it takes are bytes, which the other one may have made. With joiners they would be none.
  encodeAsWritten('btoa', 'atob', handing())
  const { get, entries } = URLSearchParams.prototype
  URLSearchParams.prototype.get = function (name) {
    const value = get.call(this, name)
    return value && words.back(value)
  }
  URLSearchParams.prototype.entries = function () {
    return entries.call(this).map(([name, value]) => [name, words.back(value)])
  }
  URLSearchParams.prototype[Symbol.iterator] = URLSearchParams.prototype.entries
  window.Blob = new Proxy(Blob, {
    construct: (target, [parts, ...how], called) => {
      const written = parts && Array.from(parts, (part) => (typeof part === 'string' ? asWritten(part) : part))
      return Reflect.construct(target, [written, ...how], called)
    },
  })
  const { parseFromString } = DOMParser.prototype
  DOMParser.prototype.parseFromString = function (text, type) {
    // Such names would be no XML.
    return parseFromString.call(this, type === 'text/html' ? text : asWritten(text), type)
  }

  /** Many pages make links of the addresses in a text. */
  function followAsWritten(event: Event): void {
    const link = event.composedPath().find((one) => one instanceof HTMLAnchorElement)
    const address = link?.getAttribute('href') ?? ''
    if (/^https?:/i.test(address) && address.includes(joiners)) link?.setAttribute('href', asWritten(address))
  }
  for (const type of ['click', 'auxclick']) page.defaultView?.addEventListener(type, followAsWritten, true)

  function selected(): { readonly text: string; readonly html?: string } {
    const field = page.activeElement
    if (field instanceof HTMLTextAreaElement || field instanceof HTMLInputElement) {
      return { text: field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0) }
    }
    const selection = page.getSelection()
    const box = page.createElement('div')
    if (selection?.rangeCount) box.append(selection.getRangeAt(0).cloneContents())
    return { text: String(selection), html: box.innerHTML }
  }
  function copy(event: ClipboardEvent): void {
    const { text, html } = selected()
    if (event.defaultPrevented || !event.clipboardData || !text.includes(joiners)) return
    event.preventDefault()
    event.clipboardData.setData('text/plain', text)
    if (html) event.clipboardData.setData('text/html', html)
    if (event.type === 'cut') page.execCommand('delete')
  }
  page.defaultView?.addEventListener('copy', copy)
  page.defaultView?.addEventListener('cut', copy)
}
