/** Gives single-choice fields one arrow in the colour of their text, wherever the page has not drawn them itself. */
export function drawSelectArrows(leastPadding: number): void {
  const mark = 'data-orvek-select'
  const pad = '--orvek-select-pad'
  const arrow = '--orvek-select-arrow'
  const looks = 'select, style, link'
  const attributeFilter = ['class', 'disabled', 'multiple', 'size', 'dir', 'data-theme', 'data-orvek-scheme']
  /** A page may have a field in each of its rows, and only tell the time. */
  const concerns = (node: Node) =>
    node instanceof Element && (node.matches(looks) || node.querySelector(looks) !== null)
  const changes = new MutationObserver((all) => {
    const isNews = ({ type, target, addedNodes, removedNodes }: MutationRecord) =>
      type === 'attributes' || target instanceof HTMLStyleElement || [...addedNodes, ...removedNodes].some(concerns)
    if (all.some(isNews)) drawSoon()
  })
  let isPending = false

  function takeArrow(select: HTMLSelectElement): void {
    select.removeAttribute(mark)
    select.style.removeProperty(pad)
    select.style.removeProperty(arrow)
  }
  /** Answers how to draw it. */
  function arrowFor(select: HTMLSelectElement): (() => void) | undefined {
    if (select.multiple || select.size > 1) return undefined
    const { appearance, backgroundImage, direction, paddingLeft, paddingRight, color } = getComputedStyle(select)
    const isRightToLeft = direction === 'rtl'
    const padding = Number.parseFloat(isRightToLeft ? paddingLeft : paddingRight)
    if (['none', 'base-select'].includes(appearance) || backgroundImage !== 'none' || !(padding >= leastPadding))
      return undefined
    const lines = `<path d="M2.5 4.5 6 8l3.5-3.5" fill="none" stroke="${color}" stroke-width="1.6" stroke-linecap="round" stroke-linejoin="round"/>`
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 12 12">${lines}</svg>`
    return () => {
      select.style.setProperty(pad, `${padding}px`)
      select.style.setProperty(arrow, `url("data:image/svg+xml,${encodeURIComponent(picture)}")`)
      select.setAttribute(mark, isRightToLeft ? 'rtl' : 'ltr')
    }
  }
  function drawAll(): void {
    isPending = false
    const selects = [...document.querySelectorAll('select')]
    selects.forEach(takeArrow)
    // After each change, the engine would work out the styles anew.
    for (const draw of selects.map(arrowFor)) draw?.()
    // Forgets the changes that this pass has made itself. Else they would start another one.
    changes.takeRecords()
  }
  function drawSoon(): void {
    if (isPending) return
    isPending = true
    if (typeof requestAnimationFrame === 'function') requestAnimationFrame(drawAll)
    else setTimeout(drawAll)
  }

  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', drawSoon)
  else drawSoon()
  const hearLoad = ({ target }: Event) => {
    if (target === document || target instanceof HTMLLinkElement) drawSoon()
  }
  addEventListener('load', hearLoad, true)
  addEventListener('message', drawSoon)
  changes.observe(document, { childList: true, subtree: true, attributes: true, attributeFilter })
}
