import { cslLocaleTag, cslStyleId } from '../settings/citation-names'
import type { RecordNotice } from '../settings/document-notice'
import type { DocumentSettings } from '../settings/document-settings'
import type { BibliographyEntry, DocumentInline, NoteRecord } from '../tree/document-tree'
import type { CiteItem } from './citation-group'
import type { CitationFormatter, CitationKit } from './citation-kit'

/** Where the public collection of citation styles is read by people. */
const STYLE_COLLECTION = 'https://github.com/citation-style-language/styles'

export interface CslTexts {
  /** Styles by their ids. */
  readonly styles?: Readonly<Record<string, string>>
  readonly locale?: string
}

interface CitationSetup {
  readonly settings: DocumentSettings
  readonly notify: RecordNotice
  /** Notes of citations and footnotes are counted together. */
  readonly nextNote: () => number
  readonly kit?: CitationKit | undefined
  readonly csl?: CslTexts | undefined
}

/** The citations of one document. The engine is made for the first of them. */
export class DocumentCitations {
  /** Citations that are notes in the document's style. */
  readonly notes: NoteRecord[] = []
  #engine: CitationFormatter | null | undefined

  constructor(private readonly setup: CitationSetup) {}

  /** What stands in the text for a citation whose references are all known. */
  resolve(items: readonly CiteItem[], narrative: boolean): DocumentInline {
    if (this.#engine === undefined) this.#engine = this.#makeEngine()
    const keys = items.map(({ key }) => key)
    if (!this.#engine) return { type: 'cite', keys, label: `(${keys.join('; ')})`, resolved: false }
    if (this.#engine.isNote) {
      const n = this.setup.nextNote()
      const { label, onUpdate } = this.#engine.cite(items, { noteIndex: n })
      const text = { type: 'text' as const, value: label }
      onUpdate((revised) => {
        text.value = revised
      })
      this.notes.push({ n, children: [{ type: 'paragraph', children: [text] }] })
      return { type: 'noteRef', n, isRepeated: false }
    }
    const { label, onUpdate } = this.#engine.cite(items, { narrative })
    const inline = { type: 'cite' as const, keys, label, resolved: true }
    onUpdate((revised) => {
      inline.label = revised
    })
    return inline
  }

  bibliography(): BibliographyEntry[] {
    return this.#engine?.bibliography() ?? []
  }

  #makeEngine(): CitationFormatter | null {
    const { kit, csl = {}, notify, settings } = this.setup
    if (!kit) {
      notify({
        code: 'citation-unresolved',
        message: 'Citations were left as their keys: the citation engine was not loaded for this parse.',
        remedy:
          'Export through prepareDocument / exportDocument (they load it), or pass citationKit: await loadCitationKit().',
      })
      return null
    }
    const id = cslStyleId(settings.citationStyle)
    const given = csl.styles && Object.hasOwn(csl.styles, id) ? csl.styles[id] : undefined
    const hasLocale = csl.locale !== undefined || cslLocaleTag(settings.lang) === 'en-US'
    // Styles begin each word of an English title with a capital, and take a title without a language for one.
    const references = /^en\b/i.test(settings.lang)
      ? settings.references
      : settings.references.map((reference) => ({ language: 'und', ...reference }))
    const make = (style: string) =>
      new kit.CitationEngine(
        style,
        csl.locale ?? kit.BUNDLED_CSL_LOCALE_EN_US,
        references,
        hasLocale ? settings.lang : 'en-US',
      )
    try {
      const style = given ?? kit.bundledCslStyle(id)
      if (style !== undefined) return make(style)
    } catch {
      // Whatever lies at the style's address is no style.
    }
    notify({
      code: 'setting-ignored',
      message: `The citation style "${settings.citationStyle}" could not be loaded, so APA is used.`,
      remedy: `Use a style name from the CSL repository (${STYLE_COLLECTION}), e.g. \`csl: nature\`, or a .csl URL — and export while online so it can be fetched.`,
    })
    return make(kit.bundledCslStyle('apa') ?? '')
  }
}
