import type { MenuSearch, MenuSection } from '@quendal/design-system/item-menu/entries'
import { foldAccents } from '@quendal/kit/fold-accents'

const NO_MATCHES: readonly MenuSection[] = [
  { id: 'no-matches', items: [{ id: 'no-matches', label: 'No matches', disabled: true, onSelect() {} }] },
]

// A label that a host left out is still compared.
const fold = (text: string) => foldAccents(String(text))

/** The entries whose label holds the query, whatever the accents and the case. */
export function narrowedSections(sections: readonly MenuSection[], query: string): readonly MenuSection[] {
  const wanted = fold(query.trim())
  if (!wanted) return sections
  return sections
    .map((section) => ({ ...section, items: section.items.filter(({ label }) => fold(label).includes(wanted)) }))
    .filter(({ items }) => items.length > 0)
}

export function sectionsOrNoMatches(
  sections: readonly MenuSection[],
  query: string,
  find?: MenuSearch['find'],
): readonly MenuSection[] {
  if (!query.trim()) return sections.length > 0 ? sections : NO_MATCHES
  const found = (find ? find(query) : narrowedSections(sections, query)).filter(({ items }) =>
    items.some(({ hidden }) => !hidden),
  )
  return found.length > 0 ? found : NO_MATCHES
}
