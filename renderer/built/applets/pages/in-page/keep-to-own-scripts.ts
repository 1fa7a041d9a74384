/**
 * From now on the engine runs only the scripts that the page's author has written, which have the nonce of this one, and those that
 * they load or make. What stands in a row runs nowhere, however the page has decoded it.
 */
export function keepToOwnScripts(page: Document, framesRunScripts: boolean): void {
  const { nonce } = page.currentScript as HTMLScriptElement
  const write = 'onmessage = ({ data }) => { document.open(); document.write(data); document.close() }'
  // Frames inherit the policy of the page in which their address was made, as it was then.
  const frame = URL.createObjectURL(new Blob([`<script>${write}</script>`], { type: 'text/html' }))

  const allowed = `'nonce-${nonce}' 'unsafe-eval' * data: blob:`
  // By the first, a script that the page makes of a text needs the nonce; by the second, one from elsewhere that stands in markup.
  // A frame with an address of its own inherits only the last one.
  for (const scripts of [allowed, `'strict-dynamic' ${allowed}`]) {
    const policy = page.createElement('meta')
    const content = `script-src ${scripts}; worker-src * data: blob:`
    page.head.append(Object.assign(policy, { httpEquiv: 'Content-Security-Policy', content }))
    policy.remove()
  }

  const { createElement } = page
  page.createElement = (name: string, options?: ElementCreationOptions) => {
    const element = createElement.call(page, name, options)
    if (element instanceof HTMLScriptElement) element.nonce = nonce
    return element
  }
  /** Some libraries make scripts of those that they find in markup. Those of the author have a nonce there, too. */
  function hideScripts<Root extends ParentNode>(root: Root): Root {
    for (const script of root.querySelectorAll('script')) {
      if (script.nonce !== nonce) script.setAttribute('type', 'text/plain')
    }
    return root
  }
  // One in a drawing would run as soon as the page shows that as a part of its own.
  const { parseFromString } = DOMParser.prototype
  DOMParser.prototype.parseFromString = function (text, type) {
    return hideScripts(parseFromString.call(this, text, type))
  }
  const { createContextualFragment } = Range.prototype
  Range.prototype.createContextualFragment = function (html) {
    return hideScripts(createContextualFragment.call(this, html))
  }
  const { insertAdjacentHTML } = Element.prototype
  Element.prototype.insertAdjacentHTML = function (place, html) {
    insertAdjacentHTML.call(this, place, html)
    if (/<script/i.test(html)) hideScripts(this.parentElement ?? this)
  }
  const innerHTML = Object.getOwnPropertyDescriptor(Element.prototype, 'innerHTML')
  Object.defineProperty(Element.prototype, 'innerHTML', {
    ...innerHTML,
    set(this: Element, html: unknown) {
      innerHTML?.set?.call(this, html)
      if (/<script/i.test(String(html))) hideScripts(this instanceof HTMLTemplateElement ? this.content : this)
    },
  })

  /** What a frame is to show that runs scripts, as its author wants, and reaches nothing of this page. */
  const shown = new WeakMap<HTMLIFrameElement, string>()
  const srcdoc = Object.getOwnPropertyDescriptor(HTMLIFrameElement.prototype, 'srcdoc')
  Object.defineProperty(HTMLIFrameElement.prototype, 'srcdoc', {
    ...srcdoc,
    set(this: HTMLIFrameElement, html: unknown) {
      const isApart = this.sandbox.contains('allow-scripts') && !this.sandbox.contains('allow-same-origin')
      if (!isApart) return void srcdoc?.set?.call(this, html)
      if (!shown.has(this)) {
        this.addEventListener('load', () => {
          const text = shown.get(this)
          if (text) this.contentWindow?.postMessage(text, '*')
          shown.set(this, '')
        })
      }
      shown.set(this, String(html))
      this.removeAttribute('srcdoc')
      this.src = frame
    },
  })
  if (!framesRunScripts) return
  const written = 'iframe[srcdoc][sandbox~="allow-scripts"]'
  const follow = () => {
    for (const one of page.querySelectorAll<HTMLIFrameElement>(written)) one.srcdoc = one.getAttribute('srcdoc') ?? ''
  }
  new MutationObserver(follow).observe(page, { childList: true, subtree: true, attributeFilter: ['srcdoc'] })
}
