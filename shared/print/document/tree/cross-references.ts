/*
 * Writes labels onto the cross-references gathered during conversion. Captions are sorted by id,
 * then each target is split at its first colon and looked up by its kind. It must run once all
 * blocks are converted and the headings have their numbers, or later targets and numbers would be
 * missed.
 */
import type { CaptionRecord, CrossReference } from './document-tree'
import type { Draft, ParseState } from './parse-state'

const REMEDIES: Readonly<Record<string, (id: string) => string>> = {
  sec: (id) => `Give the heading an id: \`## Title {#sec:${id}}\`.`,
  fig: (id) => `Label the image: \`![Caption](url){#fig:${id}}\`.`,
  tbl: (id) => `Caption the table: a line \`Table: Caption {#tbl:${id}}\` right before or after it.`,
  // No lookup exists for this kind, so such a reference always ends in the notice.
  eq: () => 'Formulas have no numbers to refer to: describe the formula in words.',
}

/** Of several with one id, the last keeps it, and references lead there. */
function captionsById(captions: readonly Draft<CaptionRecord>[]): ReadonlyMap<string, CaptionRecord> {
  const byId = new Map<string, Draft<CaptionRecord>>()
  for (const caption of captions) {
    if (caption.id === undefined) continue
    const earlier = byId.get(caption.id)
    if (earlier) delete earlier.id
    byId.set(caption.id, caption)
  }
  return byId
}

/** Gives each reference the label of what it refers to. */
export function resolveCrossReferences({ captions, crossReferences, headings, notify }: ParseState): void {
  const labelled = { fig: captionsById(captions.fig), tbl: captionsById(captions.tbl) }

  function found({ target }: CrossReference, kind: string, id: string): Partial<CrossReference> | undefined {
    if (kind === 'fig' || kind === 'tbl') {
      const label = labelled[kind].get(id)?.label
      return label === undefined ? undefined : { label }
    }
    // `sec:formulas` is tried whole first, then as `formulas`.
    const heading = kind === 'sec' ? (headings.get(target) ?? headings.get(id)) : undefined
    const label = heading?.number ? `Section ${heading.number}` : `\u201c${heading?.plain}\u201d`
    // Without a heading this is undefined, and the label made above goes unused.
    return heading && { label, target: `sec:${heading.id}` }
  }

  for (const reference of crossReferences) {
    const colon = reference.target.indexOf(':')
    const kind = reference.target.slice(0, colon)
    const id = reference.target.slice(colon + 1)
    const resolution = found(reference, kind, id)
    if (!resolution) {
      notify({
        code: 'xref-unresolved',
        message: `The cross-reference @${reference.target} points at nothing in this document.`,
        remedy: REMEDIES[kind]?.(id) ?? '',
      })
    }
    Object.assign(reference, resolution ? { ...resolution, resolved: true } : { label: '??' })
  }
}
