export interface LayoutGuard {
  /** Begins its lines in the console, and names it among the page's guards. */
  readonly name: string
  /** What is checked, and what one of them is called. */
  readonly selector: string
  readonly noun: string
  /** Holds the reason on an element that breaks the rule. */
  readonly mark: string
  /** Whether the window's size matters to the rule. */
  readonly hearsResize?: boolean
  /** Why the element breaks the rule; nothing when it doesn't. */
  find(element: HTMLElement): string | undefined
}

const SCAN_AFTER_MS = 400
const OUTLINE = '2px dashed hsl(var(--destructive))'

/** Checks a live page again and again, and outlines what breaks the guard's rule. Answers what stops it. */
export function startLayoutGuard(guard: LayoutGuard, root?: Document | Element): () => void {
  const slot = Symbol.for(`@quendal/design-system:${guard.name}`)
  const running: unknown = Reflect.get(globalThis, slot)
  if (typeof running === 'function') return running as () => void
  if (typeof document === 'undefined') return () => {}

  const page = root ?? document
  const watched = page instanceof Document ? page.body : page
  /** The outline that each marked element had. */
  const marked = new Map<HTMLElement, { outline: string; outlineOffset: string }>()
  const told = new Set<string>()
  let timer: number | undefined

  function unmark(element: HTMLElement): void {
    Object.assign(element.style, marked.get(element))
    element.removeAttribute(guard.mark)
    marked.delete(element)
  }

  function check(element: HTMLElement): void {
    const reason = guard.find(element)
    if (!reason) return
    const { outline, outlineOffset } = element.style
    if (!marked.has(element)) marked.set(element, { outline, outlineOffset })
    Object.assign(element.style, { outline: OUTLINE, outlineOffset: '1px' })
    element.setAttribute(guard.mark, reason)
    if (told.has(reason)) return
    told.add(reason)
    console.error(`[${guard.name}] ${reason}`)
    console.debug(`[${guard.name}] ${guard.noun}`, element)
  }

  function scan(): void {
    // The guard's own marks must not call for another scan.
    changes.disconnect()
    for (const element of [...marked.keys()]) if (!element.isConnected || !guard.find(element)) unmark(element)
    for (const element of page.querySelectorAll<HTMLElement>(guard.selector)) check(element)
    watch()
  }
  function scanSoon(): void {
    window.clearTimeout(timer)
    timer = window.setTimeout(scan, SCAN_AFTER_MS)
  }
  const changes = new MutationObserver(scanSoon)
  const watch = () => changes.observe(watched, { childList: true, subtree: true, characterData: true })

  function stop(): void {
    changes.disconnect()
    window.removeEventListener('resize', scanSoon)
    window.clearTimeout(timer)
    for (const element of [...marked.keys()]) unmark(element)
    Reflect.deleteProperty(globalThis, slot)
  }
  Reflect.set(globalThis, slot, stop)
  watch()
  if (guard.hearsResize) window.addEventListener('resize', scanSoon)
  scanSoon()
  return stop
}
