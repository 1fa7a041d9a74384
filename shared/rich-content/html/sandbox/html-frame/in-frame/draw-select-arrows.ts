/** Gives single-choice fields one arrow in the colour of their text, wherever the page has not drawn them itself. */
export function drawSelectArrows(leastPadding: number): void {
  const mark = 'data-orvek-select'
  const pad = '--orvek-select-pad'
  const arrow = '--orvek-select-arrow'
  const attributeFilter = ['class', 'disabled', 'multiple', 'size', 'dir', 'data-theme', 'data-orvek-scheme']
  const changes = new MutationObserver(drawSoon)
  let isPending = false

  function drawArrow(select: HTMLSelectElement): void {
    select.removeAttribute(mark)
    select.style.removeProperty(pad)
    select.style.removeProperty(arrow)
    if (select.multiple || select.size > 1) return
    const { appearance, backgroundImage, direction, paddingLeft, paddingRight, color } = getComputedStyle(select)
    const isRightToLeft = direction === 'rtl'
    const padding = Number.parseFloat(isRightToLeft ? paddingLeft : paddingRight)
    if (['none', 'base-select'].includes(appearance) || backgroundImage !== 'none' || !(padding >= leastPadding)) return
    const lines = `<path d="M2.5 4.5 6 8l3.5-3.5" fill="none" stroke="${color}" stroke-width="1.6" stroke-linecap="round" stroke-linejoin="round"/>`
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 12 12">${lines}</svg>`
    select.style.setProperty(pad, `${padding}px`)
    select.style.setProperty(arrow, `url("data:image/svg+xml,${encodeURIComponent(picture)}")`)
    select.setAttribute(mark, isRightToLeft ? 'rtl' : 'ltr')
  }
  function drawAll(): void {
    isPending = false
    for (const select of document.querySelectorAll('select')) drawArrow(select)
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
  addEventListener('load', drawSoon)
  addEventListener('message', drawSoon)
  changes.observe(document, { childList: true, subtree: true, attributes: true, attributeFilter })
}
