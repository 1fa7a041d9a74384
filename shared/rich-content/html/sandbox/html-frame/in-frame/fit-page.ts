import type { TellParent } from './tell-parent'

/** Fits a page into a frame that is narrower than it was made for, and tells how tall it is. */
export function fitPage(tell: TellParent, leastZoom: number, keptWhole: number): void {
  const root = document.documentElement
  const query = new URLSearchParams(location.search)
  const asks = (name: string, value: string) => query.getAll(name).includes(value)
  const mode = asks('print', '1') ? 'print' : asks('fit', 'card') ? 'card' : 'page'
  const isInline = () => root.hasAttribute('data-orvek-fit-inline')
  const excessOf = ({ scrollWidth, clientWidth }: Element) => scrollWidth - clientWidth

  const clips = (element: Element | null) =>
    element !== null && ['hidden', 'clip'].includes(getComputedStyle(element).overflowX)
  const overflows = () => excessOf(root) > 1 && (isInline() || !(clips(root) || clips(document.body)))

  function clearFit(): void {
    root.removeAttribute('data-orvek-zoom')
    root.style.removeProperty('--orvek-zoom')
    for (const element of document.querySelectorAll('[data-orvek-fit]')) element.removeAttribute('data-orvek-fit')
  }

  /** Whether the page fits, drawn no smaller than the least zoom. */
  function scale(): boolean {
    let factor = 1
    for (let step = 0; step < 3 && overflows(); step++) {
      factor = Math.floor(((factor * root.clientWidth) / root.scrollWidth) * 1000) / 1000
      if (factor < leastZoom) return false
      root.style.setProperty('--orvek-zoom', String(factor))
      root.setAttribute('data-orvek-zoom', '')
    }
    return !overflows()
  }

  function fitOf(element: Element): string | undefined {
    const isWide = excessOf(element) > 1
    if (!isWide && element.getBoundingClientRect().right <= root.clientWidth + 1) return undefined
    if (element.localName === 'table') return 'scroll'
    if (element.localName === 'pre' && !element.closest('table')) return 'scroll-pre'
    if (!isWide) return undefined
    const { display, flexDirection, flexWrap, gridTemplateColumns } = getComputedStyle(element)
    if (/flex$/.test(display)) return /^row/.test(flexDirection) && flexWrap === 'nowrap' ? 'wrap' : undefined
    if (!/grid$/.test(display)) return undefined
    const tracks = gridTemplateColumns.replace(/\[[^\]]*\]/g, '').trim()
    return /\s/.test(tracks) ? 'scroll-grid' : 'shrink'
  }

  function reflow(): void {
    const elements = document.createTreeWalker(document.body, NodeFilter.SHOW_ELEMENT)
    let element = elements.nextNode() as Element | null
    while (element) {
      const fit = fitOf(element)
      if (fit) element.setAttribute('data-orvek-fit', fit)
      if (fit?.startsWith('scroll')) {
        // What is inside scrolls with it.
        element = elements.nextSibling() as Element | null
        while (!element && elements.parentNode()) element = elements.nextSibling() as Element | null
      } else element = elements.nextNode() as Element | null
    }
  }

  function fitNow(): void {
    clearFit()
    if (!overflows()) return
    if (mode === 'card') {
      if (scale()) return
      clearFit()
      reflow()
      if (overflows()) scale()
    } else if (isInline() || root.clientWidth / root.scrollWidth < leastZoom) reflow()
  }

  function drawCue(element: Element): void {
    const start = Math.abs(element.scrollLeft)
    const hasBefore = start > 1
    const hasAfter = excessOf(element) - start > 1
    const isReversed = getComputedStyle(element).direction === 'rtl'
    const cue =
      hasBefore && hasAfter ? 'both' : hasBefore || hasAfter ? (hasAfter !== isReversed ? 'right' : 'left') : ''
    if (cue) element.setAttribute('data-orvek-cue', cue)
    else element.removeAttribute('data-orvek-cue')
  }
  function drawCues(): void {
    for (const element of document.querySelectorAll('[data-orvek-cue]')) element.removeAttribute('data-orvek-cue')
    for (const element of document.body.querySelectorAll('*')) {
      if (excessOf(element) > 1 && ['auto', 'scroll'].includes(getComputedStyle(element).overflowX)) drawCue(element)
    }
  }

  let lastHeight: number | undefined
  function tellHeight(): void {
    const { body } = document
    const pixels = (length: string) => Number.parseFloat(length) || 0
    const { marginTop, marginBottom } = getComputedStyle(body)
    const top = root.getBoundingClientRect().top
    let height = body.getBoundingClientRect().height + pixels(marginTop) + pixels(marginBottom)
    for (const child of body.children) {
      const { position, display, visibility, marginBottom: below } = getComputedStyle(child)
      if (position === 'fixed' || display === 'none' || visibility === 'hidden') continue
      height = Math.max(height, child.getBoundingClientRect().bottom - top + pixels(below))
    }
    height = Math.ceil(height)
    if (window === window.parent || height === lastHeight) return
    lastHeight = height
    tell({ type: 'orvek-html-page:height', height })
  }

  let isPending = false
  let needsFit = false
  let isBodyWatched = false
  let fittedWidth: number | undefined
  const sizes = typeof ResizeObserver === 'function' ? new ResizeObserver(runSoon) : undefined

  function run(): void {
    isPending = false
    if (!document.body) return
    if (!isBodyWatched) sizes?.observe(document.body)
    isBodyWatched = true
    const isUntouched = !root.hasAttribute('data-orvek-zoom') && !document.querySelector('[data-orvek-fit]')
    if (mode !== 'print' && (needsFit || fittedWidth !== innerWidth || (isUntouched && overflows()))) {
      needsFit = false
      fittedWidth = innerWidth
      fitNow()
      drawCues()
    }
    tellHeight()
  }
  function runSoon(): void {
    if (isPending) return
    isPending = true
    if (typeof requestAnimationFrame === 'function') requestAnimationFrame(run)
    else setTimeout(run)
  }
  function fitSoon(): void {
    needsFit = true
    runSoon()
  }

  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', fitSoon)
  else fitSoon()
  addEventListener('load', fitSoon)
  document.fonts?.ready.then(fitSoon, () => {})
  addEventListener('resize', runSoon)
  sizes?.observe(root)
  document.addEventListener(
    'scroll',
    ({ target }) => {
      if (target instanceof Element && target.hasAttribute('data-orvek-cue')) drawCue(target)
    },
    true,
  )

  const isBoxed = ({ backgroundColor, backgroundImage, boxShadow, borderTopWidth }: CSSStyleDeclaration) =>
    !/^(?:transparent|rgba\(.*, 0\))$/.test(backgroundColor) ||
    backgroundImage !== 'none' ||
    boxShadow !== 'none' ||
    Number.parseFloat(borderTopWidth) > 0
  addEventListener('beforeprint', () => {
    for (const element of document.body?.querySelectorAll('*') ?? []) {
      const style = getComputedStyle(element)
      if (style.display === 'inline' || style.display === 'none' || !isBoxed(style)) continue
      if (element.getBoundingClientRect().height < keptWhole) element.setAttribute('data-orvek-keep', '')
    }
  })
  addEventListener('afterprint', () => {
    for (const element of document.querySelectorAll('[data-orvek-keep]')) element.removeAttribute('data-orvek-keep')
  })
}
