import type { TellParent } from './tell-parent'

interface SizeReport {
  readonly nonce: string
  /** Of the reader, in pixels. */
  readonly viewportHeight: number
  readonly maxHeight: number
  readonly marker: string
  readonly unit: string
  readonly sizeMessage: string
  readonly canvasMessage: string
}

/** Tells how tall the page is, until it grows without end: it then scrolls in its frame. */
export function reportSize(tell: TellParent, rewriteUnits: (css: string) => string, report: SizeReport): void {
  const { nonce, viewportHeight, maxHeight, marker, unit, sizeMessage, canvasMessage } = report
  const growthsInLoop = 8
  const loopMs = 1000
  const root = document.documentElement
  if (root.hasAttribute(marker)) return
  root.setAttribute(marker, '1')
  root.style.setProperty(unit, `${viewportHeight / 100}px`)
  const ownStyle = document.createElement('style')
  ownStyle.textContent = 'html, body { overflow: hidden !important }'
  const head = document.head ?? root
  head.append(ownStyle)

  function rewriteStyle(style: Element): void {
    const css = style.textContent ?? ''
    const rewritten = rewriteUnits(css)
    if (style !== ownStyle && rewritten !== css) style.textContent = rewritten
  }
  function rewriteAttribute(element: Element): void {
    const css = element.getAttribute('style') ?? ''
    const rewritten = rewriteUnits(css)
    if (rewritten !== css) element.setAttribute('style', rewritten)
  }
  function rewriteAll(element: Element): void {
    for (const part of [element, ...element.querySelectorAll('style, [style]')]) {
      if (part.localName === 'style') rewriteStyle(part)
      if (part.hasAttribute('style')) rewriteAttribute(part)
    }
  }

  let lastHeight = 0
  let growths: { readonly at: number; readonly by: number }[] = []
  let isPending = false
  let isDone = false

  function measure(): void {
    isPending = false
    if (isDone) return
    const height = Math.ceil(Math.max(root.getBoundingClientRect().height, document.body?.scrollHeight ?? 0))
    if (Math.abs(height - lastHeight) < 1) return
    if (height > lastHeight) {
      const at = performance.now()
      growths = [...growths.filter((growth) => at - growth.at <= loopMs), { at, by: height - lastHeight }]
    }
    const [first] = growths
    const isLoop = growths.length >= growthsInLoop && growths.every(({ by }) => Math.abs(by - (first?.by ?? 0)) <= 1)
    if (isLoop || height > maxHeight) {
      isDone = true
      ownStyle.textContent = ''
      tell({ type: canvasMessage, nonce, height: viewportHeight })
      return
    }
    lastHeight = height
    tell({ type: sizeMessage, nonce, height })
  }
  function measureSoon(): void {
    if (isPending || isDone) return
    isPending = true
    if (typeof requestAnimationFrame === 'function') requestAnimationFrame(measure)
    else setTimeout(measure)
  }

  new MutationObserver((changes) => {
    for (const { type, target, addedNodes } of changes) {
      if (type === 'attributes') rewriteAttribute(target as Element)
      else if (target instanceof HTMLStyleElement) rewriteStyle(target)
      for (const node of addedNodes) if (node instanceof Element) rewriteAll(node)
    }
    measureSoon()
  }).observe(root, { subtree: true, childList: true, attributes: true, attributeFilter: ['style'] })

  const sizes = typeof ResizeObserver === 'function' ? new ResizeObserver(measureSoon) : undefined
  sizes?.observe(root)
  document.addEventListener('DOMContentLoaded', () => {
    if (document.body) sizes?.observe(document.body)
  })
  addEventListener('load', measureSoon)
  measureSoon()
}
