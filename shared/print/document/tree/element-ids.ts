/** An id made of a heading's words. */
export function headingSlug(text: string): string {
  const plain = text
    .toLowerCase()
    .normalize('NFKD')
    .replace(/[^\w\s-]/g, '')
  return plain.trim().replace(/\s+/g, '-').replace(/-+/g, '-') || 'section'
}

/** Writers make these themselves, for notes and the marks that lead to them. */
const NOTE_ID = /^note(?:ref)?-\d+$/
const CAPTION_PREFIX = /^(fig|tbl):/

/** Gives each heading an id that nothing else in the document has. */
export class ElementIds {
  readonly #used: Set<string>
  /** Where to go on counting, since thousands of headings may have the same words. */
  readonly #counts = new Map<string, number>()

  constructor(references: Iterable<string>) {
    this.#used = new Set([...references].map((id) => `ref-${id}`))
  }

  unique(wanted: string): string {
    // Figures and tables, which may come later, own all ids with their prefixes.
    const base = wanted.replace(CAPTION_PREFIX, '$1-')
    let id = base
    for (let count = this.#counts.get(base) ?? 2; this.#used.has(id) || NOTE_ID.test(id); count++) {
      id = `${base}-${count}`
      this.#counts.set(base, count + 1)
    }
    this.#used.add(id)
    return id
  }
}
