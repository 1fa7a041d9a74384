/** As no page writes it, so that ours is told from its own. The engine heeds no case there. */
const HERE = '_tOP'

function hasFrame(name: string, within: Window): boolean {
  return Array.from({ length: within.length }, (_, nth) => within[nth] as Window).some((frame) => {
    try {
      return frame.name === name || hasFrame(name, frame)
    } catch {
      // One of another site does not tell its name, and is still found by it.
      return Reflect.get(within, name) === frame
    }
  })
}

const opensWindow = (target: string) =>
  /^_blank$/i.test(target) || (/^[^_]/.test(target) && !hasFrame(target, window.top ?? window))

/** Ours is there only while the engine looks, unless the page has written another one since. */
function lead(element: Element, attribute: string, usual: string | null): void {
  const own = element.getAttribute(attribute)
  if (!opensWindow(own ?? usual ?? '')) return
  element.setAttribute(attribute, HERE)
  setTimeout(() => {
    if (element.getAttribute(attribute) !== HERE) return
    if (own === null) element.removeAttribute(attribute)
    else element.setAttribute(attribute, own)
  })
}

/**
 * No page gets a window, and of what a form would send to one, the engine tells us only the address: whoever pressed "Print the
 * voucher" came to a page that knew of none. So its answer takes the page's place, as a link's does.
 */
export function keepFormsHere(): void {
  const isOfPage = [...location.ancestorOrigins].every((around) => around === origin)
  if (!isOfPage || !/^https?:/.test(location.protocol)) return
  // The engine looks where the answer is to be shown after this event, which also comes where a script sends the form.
  addEventListener(
    'formdata',
    ({ isTrusted, target: form }) => {
      if (!isTrusted || !(form instanceof HTMLFormElement) || !navigator.userActivation.isActive) return
      lead(form, 'target', document.querySelector('base[target]')?.getAttribute('target') ?? null)
      for (const button of form.querySelectorAll('[formtarget]')) lead(button, 'formtarget', null)
    },
    { capture: true },
  )
}
