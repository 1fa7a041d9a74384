/** The text that the element stands in, where its surface has marked it. */
export const docRootOf = (element: Element | null): Element | undefined =>
  element?.closest('[data-orvek-doc-root]') ?? undefined

/** Whether the address leads to a place in its own page. */
export const isFragmentHref = (href: unknown): href is string =>
  typeof href === 'string' && href.startsWith('#') && href.length > 1

const quoted = (id: string) => `[id="${id.replace(/["\\]/g, '\\$&')}"]`

/**
 * What a link to a place in its page means: the nearest element of that id, looking ever further outwards. Two answers that
 * both number their notes from 1 so keep to their own.
 */
export function findAnchorTarget(link: Element | null, id: string): Element | undefined {
  if (!link || id === '') return undefined
  const selector = id.startsWith('user-content-') ? quoted(id) : `${quoted(`user-content-${id}`)}, ${quoted(id)}`
  for (let around = link.parentElement; around; around = around.parentElement) {
    for (const found of around.querySelectorAll(selector)) if (found !== link) return found
  }
  return undefined
}

/** What a note says, without its links back. */
export function footnoteText(note: Element): string {
  const copy = note.cloneNode(true) as Element
  for (const link of copy.querySelectorAll('[data-footnote-backref]')) link.remove()
  return (copy.textContent ?? '').replace(/\s+/g, ' ').trim()
}
