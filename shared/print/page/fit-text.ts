/**
 * Shrinks each text until it fits its parent, by half a point at a time. All are measured together, since each change in
 * between would lay the page out again. It also travels into pages as source text, so it uses nothing but its arguments.
 */
export function fitTexts(page: Document, selectors: readonly string[]): void {
  const smallest = 6
  const found = selectors.flatMap((selector) => [
    ...(Document.prototype.querySelectorAll.call(page, selector) as NodeListOf<HTMLElement>),
  ])
  const texts = [...new Set(found)].flatMap((element) => {
    const box = element.parentElement
    return box ? { element, box, size: Number.parseFloat(getComputedStyle(element).fontSize) * 0.75 } : []
  })
  for (const { element, size } of texts) element.style.fontSize = `${size}pt`
  let large = texts
  while (large.length > 0) {
    large = large.filter(
      ({ element, box, size }) =>
        size > smallest && (element.scrollWidth > box.clientWidth + 1 || element.scrollHeight > box.clientHeight + 1),
    )
    for (const text of large) {
      text.size -= 0.5
      text.element.style.fontSize = `${text.size}pt`
    }
  }
}

const SCRIPT = /<script data-orvek-fit-text>\nconst selectors = (\[.*\])\n/

/** A script that fits these texts when its page has loaded. */
export const fitTextScript = (selectors: readonly string[]): string => `<script data-orvek-fit-text>
const selectors = ${JSON.stringify(selectors).replaceAll('<', '\\u003c')}
const fitTexts = ${fitTexts}
const fit = () => fitTexts(document, selectors)
if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', fit)
else setTimeout(fit)
</script>`

/** Which texts the page's own script fits, for frames and windows in which it doesn't run. */
export function fittedSelectors(html: string): readonly string[] {
  try {
    const selectors: unknown = JSON.parse(SCRIPT.exec(html)?.[1] ?? '[]')
    return Array.isArray(selectors) ? selectors.map(String) : []
  } catch {
    // Another page's script: it fits its texts by itself.
    return []
  }
}
