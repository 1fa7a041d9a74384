/**
 * A row can have a word that is larger than its line, or a picture that is higher than its row. Both lie unseen over other rows, and
 * would take the presses there for their own. What is the page's own, such as a menu or a button that is higher than its line, has a
 * position or a name, which rows can't have. Some pages name things by what a row says, as in `class="tag ${tag}"`: there, `phrases`
 * of rows, such as "fixed inset-0", would be names. And of two names in one title, the first can end that, and the second have a style.
 * There, `joiners` tell that it is a row's.
 */
export function keepWordsInPlace(page: Document, joiners: string, phrases: ReadonlySet<string>): void {
  const things = 'a, button, input, label, select, summary, textarea, li, tr, [data-id], [onclick], [role=button]'
  /** Rows keep the classes of notes. */
  const own =
    '[class]:not([class^="language-" i], [class^="ql-" i]), [id], [onclick], button, input, label, select, textarea'

  /** As of a link that takes the presses on all of its card. */
  const hasPlacedPart = (element: Element) =>
    ['::before', '::after'].some((part) => getComputedStyle(element, part).position === 'absolute')

  /**
   * As pages also write `tag-${tag}`, the first or the last word of a row may be a part of a name. In "mt-5 mb-2", both words of "5 m"
   * are, and it says nothing of a row.
   */
  const hasWords = (names: string, phrase: string) =>
    names.includes(phrase) &&
    (/\S\s+\S+\s+\S/.test(phrase) || ` ${names}`.includes(` ${phrase}`) || `${names} `.includes(`${phrase} `))

  function isNamedByRow(element: Element): boolean {
    const names = element.getAttribute('class')?.replaceAll(joiners, '').toLowerCase() ?? ''
    const isPlacedByRow =
      element.getAttribute('style')?.includes(joiners) && getComputedStyle(element).position !== 'static'
    if (isPlacedByRow) return true
    return /\S\s+\S/.test(names) && phrases.values().some((phrase) => hasWords(names, phrase))
  }
  function isOverOther({ clientX: x, clientY: y }: MouseEvent): boolean {
    const [pressed = null, ...below] = page.elementsFromPoint(x, y)
    // What a row has named takes no press on an empty place either.
    const whole = pressed && isNamedByRow(pressed) && page.documentElement
    const other = below.find((one) => one.matches(things) && !one.contains(pressed)) ?? whole
    for (let around = pressed; other && around && !around.contains(other); around = around.parentElement) {
      const { left, right, top, bottom, width } = around.getBoundingClientRect()
      if (width > 0 && (x < left || x > right || y < top || y > bottom)) return !hasPlacedPart(around)
      const isOwn = around.matches(own) || getComputedStyle(around).position !== 'static'
      if (isOwn && !isNamedByRow(around)) return false
    }
    return false
  }
  function hear(event: MouseEvent): void {
    // The click of a key has no place, and no count.
    if ((event.type === 'click' && event.detail === 0) || !isOverOther(event)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  // What is dragged may end anywhere.
  for (const type of ['pointerdown', 'mousedown', 'click'] as const) addEventListener(type, hear, true)
}
