/**
 * Rows come to the page with unseen `joiners` in what could run there. Whoever copies a piece of code out of one, by keys or by
 * the page's own "Copy", gets it without them: no other program would understand it. So does a frame in which the page shows a
 * mail or another page: what runs there reaches nothing of this one.
 */
export function handOnAsWritten(page: Document, joiners: string): void {
  const asWritten = (text: unknown) => String(text).replaceAll(joiners, '')
  const { setData } = DataTransfer.prototype
  DataTransfer.prototype.setData = function (type, text) {
    setData.call(this, type, asWritten(text))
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

  /** What the page encodes to show it as a picture or to write it into a link; decoded again, it is what the page was told. */
  function encodeAsWritten(encode: 'btoa' | 'encodeURIComponent', decode: 'atob' | 'decodeURIComponent'): void {
    const told = new Map<string, string>()
    const { [encode]: encoded, [decode]: decoded } = window
    window[encode] = (value: unknown) => {
      const code = encoded(asWritten(value))
      if (String(value).includes(joiners)) told.set(code, String(value))
      return code
    }
    window[decode] = (code) => told.get(code) ?? decoded(code)
  }
  encodeAsWritten('btoa', 'atob')
  encodeAsWritten('encodeURIComponent', 'decodeURIComponent')
  window.Blob = new Proxy(Blob, {
    construct: (target, [parts, ...how], called) => {
      const written = parts && Array.from(parts, (part) => (typeof part === 'string' ? asWritten(part) : part))
      return Reflect.construct(target, [written, ...how], called)
    },
  })
  const { parseFromString } = DOMParser.prototype
  DOMParser.prototype.parseFromString = function (text, type) {
    if (type === 'text/html' || !String(text).includes(joiners)) return parseFromString.call(this, text, type)
    // Such names would be no XML. What runs in a drawing would do so as soon as the page shows it as a part of its own.
    const parsed = parseFromString.call(this, asWritten(text), type)
    for (const element of parsed.querySelectorAll('*')) {
      if (element.localName === 'script') element.remove()
      for (const { name, value } of [...element.attributes]) {
        const isScript = name.endsWith('href') && /^[\0- ]*javascript:/i.test(value.replace(/[\t\n\r]/g, ''))
        if (isScript || /^on/i.test(name)) element.removeAttribute(name)
      }
    }
    return parsed
  }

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
