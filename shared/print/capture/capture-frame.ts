const HOST_MARK = 'data-orvek-capture-host'
const SHEET_WAIT_MS = 5000
const DEFAULT_WIDTH = 768

interface OffscreenFrame {
  readonly page: Document
  dispose(): void
}

/** An empty page beside the screen, in which things are laid out without touching the application's own. */
export function offscreenFrame(width: number): OffscreenFrame {
  const frame = document.createElement('iframe')
  frame.setAttribute(HOST_MARK, '')
  frame.setAttribute('aria-hidden', 'true')
  frame.tabIndex = -1
  frame.style.cssText = `position:fixed;left:-100000px;top:0;width:${width}px;height:100px;border:0;pointer-events:none`
  document.body.append(frame)
  const page = frame.contentDocument
  if (!page) {
    frame.remove()
    throw new Error('The PDF could not be prepared (no capture frame).')
  }
  page.open()
  page.write('<!doctype html><html><head></head><body></body></html>')
  page.close()
  page.body.style.cssText = `margin:0;width:${width}px`
  return { page, dispose: () => frame.remove() }
}

interface CaptureFrame {
  /** The copy. */
  readonly element: HTMLElement
  dispose(): void
}

/** A copy of the element in a page of its own, which looks like the application's. Whoever asks for it disposes of it. */
export async function isolateForCapture(element: HTMLElement): Promise<CaptureFrame> {
  const width = Math.ceil(element.getBoundingClientRect().width) || element.offsetWidth || DEFAULT_WIDTH
  const { page, dispose } = offscreenFrame(width)
  try {
    await takeLooks(page)
    const copy = copyWithState(element)
    Object.assign(copy.style, { boxSizing: 'border-box', width: `${width}px` })
    page.body.append(withinSurroundings(copy, element))
    restoreScroll(element, copy)
    // A picture that can't be decoded, or a font that doesn't come, leaves its place empty.
    await Promise.allSettled([...copy.querySelectorAll('img')].map((image) => image.decode()))
    await page.fonts.ready.catch(() => {})
    return { element: copy, dispose }
  } catch (error) {
    dispose()
    throw error
  }
}

/** Gives the page the application's style sheets, and what they go by. */
async function takeLooks(page: Document): Promise<void> {
  const root = document.documentElement
  page.documentElement.className = root.className
  for (const { name, value } of root.attributes) {
    if (name === 'style' || name === 'dir' || name === 'lang' || name.startsWith('data-')) {
      page.documentElement.setAttribute(name, value)
    }
  }
  page.body.className = document.body.className
  const sheets = document.querySelectorAll('link[rel~="stylesheet"], style')
  const copies = Array.from(sheets, (sheet) => page.importNode(sheet, true) as HTMLLinkElement | HTMLStyleElement)
  const loads = copies.map((copy) => ('href' in copy ? sheetLoad(copy) : undefined))
  page.head.append(...copies)
  await Promise.all(loads)
  // Newer engines let what comes before the sheets are applied inherit none of their variables.
  void page.body.offsetHeight
}

/** Ends when the sheet is there, has failed, or takes too long. */
function sheetLoad(link: HTMLLinkElement): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, SHEET_WAIT_MS)
    const end = () => {
      clearTimeout(timer)
      resolve()
    }
    link.addEventListener('load', end, { once: true })
    link.addEventListener('error', end, { once: true })
  })
}

/** Empty copies of what is around the element: rules and inherited values may come from there. They take no room. */
function withinSurroundings(copy: HTMLElement, element: HTMLElement): HTMLElement {
  let outermost = copy
  for (let around = element.parentElement; around && around !== document.body; around = around.parentElement) {
    if (around === document.documentElement) break
    const shell = around.cloneNode(false) as HTMLElement
    shell.style.display = 'contents'
    shell.append(outermost)
    outermost = shell
  }
  return outermost
}

const STATEFUL = 'canvas, input, textarea, select'

/** A deep copy, with what was drawn on canvases and typed into fields. */
function copyWithState(element: HTMLElement): HTMLElement {
  const copy = element.cloneNode(true) as HTMLElement
  const copies = [copy, ...copy.querySelectorAll(STATEFUL)]
  for (const [index, original] of [element, ...element.querySelectorAll(STATEFUL)].entries()) {
    takeState(original, copies[index])
  }
  return copy
}

function takeState(from: Element, to: Element | undefined): void {
  if (from instanceof HTMLCanvasElement && to instanceof HTMLCanvasElement) {
    if (from.width > 0 && from.height > 0) to.getContext('2d')?.drawImage(from, 0, 0)
  } else if (from instanceof HTMLInputElement && to instanceof HTMLInputElement) {
    // As attributes, since the drawing libraries copy the copy. A file's name can't be given to a field.
    if (from.type !== 'file') to.setAttribute('value', from.value)
    to.toggleAttribute('checked', from.checked)
  } else if (from instanceof HTMLTextAreaElement && to instanceof HTMLTextAreaElement) {
    to.textContent = from.value
  } else if (from instanceof HTMLSelectElement && to instanceof HTMLSelectElement) {
    for (const [index, option] of [...from.options].entries())
      to.options[index]?.toggleAttribute('selected', option.selected)
  }
}

/** What is scrolled within the element is scrolled in the copy. */
function restoreScroll(element: HTMLElement, copy: HTMLElement): void {
  const copies = [copy, ...copy.querySelectorAll('*')]
  for (const [index, { scrollLeft, scrollTop }] of [element, ...element.querySelectorAll('*')].entries()) {
    if (scrollLeft || scrollTop) Object.assign(copies[index] ?? {}, { scrollLeft, scrollTop })
  }
}
