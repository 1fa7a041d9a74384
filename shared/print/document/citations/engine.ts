// Formats citations and the list of references. The processor is large, so this module loads with the first text that cites.
import CSL, { type ProcessorCluster, type ProcessorItem } from 'citeproc'
import { cslLocaleTag } from '../settings/citation-names'
import type { DocumentReference } from '../settings/document-settings'
import type { BibliographyEntry } from '../tree/document-tree'
import { BUNDLED_CSL_LOCALE_EN_US, bundledCslStyle } from './bundled-styles'
import type { CiteItem } from './citation-group'
import type { CitationFormatter, CitationKit, CiteOptions, FormattedCitation } from './citation-kit'
import { cslHtmlToInlines, cslHtmlToText } from './csl-html'
import { toCslItem } from './csl-item'
import { parseLocator } from './locator'

/** What the processor writes for a part without words, such as the author of a work that names none. */
const NO_WORDS = '[NO_PRINTED_FORM]'
/** And for a whole work of which the style prints nothing. */
const NO_WORK = '[CSL STYLE ERROR: reference with no printed form.]'

interface Cluster {
  readonly given: ProcessorCluster
  readonly keys: string
  label: string
  readonly listeners: (() => void)[]
}

/** The processor keeps items in plain records, where an id like "constructor" would find something else. */
const ID_PREFIX = 'id-'

function processorItem({ key, locator: written = '', suppressAuthor }: CiteItem): ProcessorItem {
  const { label, locator, suffix } = parseLocator(written)
  return {
    id: ID_PREFIX + key,
    ...(locator && { locator, label: label ?? 'page' }),
    ...(suffix && { suffix: /^[,;.]/.test(suffix) ? suffix : ` ${suffix}` }),
    ...(suppressAuthor && { 'suppress-author': true }),
  }
}

const APA_LINK = /<link\b[^>]*\shref="[^"]*\/styles\/apa(?:-[\w-]+)?"[^>]*\srel="(?:self|template|independent-parent)"/
const APA_TITLE = /<title>[^<]*(?:\bAPA\b|American Psychological Association)[^<]*<\/title>/i

/** Whether the style numbers its citations, as `[1]`. */
function isNumeric(style: string): boolean {
  const start = style.indexOf('<citation')
  return start !== -1 && style.slice(start, style.indexOf('</citation>', start)).includes('citation-number')
}

/** The members that all objects have. The processor makes small letters of some names. */
const SHARED_MEMBER =
  /__(?:proto|define|lookup)|constructor|hasOwnProperty|isPrototypeOf|propertyIsEnumerable|to(?:Locale)?String|valueOf/i

/**
 * The processor keeps what a style names in plain records. By the name `__proto__`, a style would set members of all objects
 * in the page, which ends the page at best.
 */
function readStyle(style: string): object {
  const { dataObj } = CSL.setupXml(style)
  if (SHARED_MEMBER.test(JSON.stringify(dataObj))) throw new Error('This style names members of all objects.')
  return dataObj
}

class CitationEngine implements CitationFormatter {
  readonly isNote: boolean
  readonly #processor: InstanceType<typeof CSL.Engine>
  readonly #isNumeric: boolean
  /** The works that are told apart before the first of them is cited; nothing where each citation does that anew. */
  readonly #ahead: readonly string[] | undefined
  readonly #namesAuthorsWithAnd: boolean
  readonly #clusters: Cluster[] = []
  readonly #before: [string, number][] = []

  constructor(style: string, locale: string, references: readonly DocumentReference[], language: string) {
    const items = new Map(
      references.map((reference) => {
        const id = ID_PREFIX + reference.id
        return [id, toCslItem({ ...reference, id })]
      }),
    )
    const ownTag = cslLocaleTag(language)
    const system = {
      retrieveLocale: (tag: string) => (cslLocaleTag(tag) === ownTag ? locale : BUNDLED_CSL_LOCALE_EN_US),
      retrieveItem: (id: string) => items.get(id),
    }
    this.#processor = new CSL.Engine(system, readStyle(style), ownTag, true)
    this.#processor.setOutputFormat('html')
    // The processor looks up people's words in these, where "constructor" would find something else.
    const { ambigcites, namereg } = this.#processor.registry
    for (const record of [ambigcites, namereg.namereg]) Object.setPrototypeOf(record, null)
    this.isNote = this.#processor.opt.xclass === 'note'
    this.#isNumeric = isNumeric(style)
    this.#namesAuthorsWithAnd = APA_TITLE.test(style) || APA_LINK.test(style)
    // Anew at each citation, 400 works of one author and year stopped the page for most of a minute. Numbers go by the order of
    // the citations, which isn't known yet.
    this.#ahead = style.includes('citation-number') ? undefined : [...items.keys()]
    if (this.#ahead) this.#processor.updateItems(this.#ahead)
  }

  cite(items: readonly CiteItem[], { narrative = false, noteIndex = 0 }: CiteOptions = {}): FormattedCitation {
    const written = items.map(processorItem)
    const [only] = written
    if (narrative && only && written.length === 1 && !this.isNote && !this.#isNumeric) return this.#citeInSentence(only)
    return this.#formatted([this.#add(written, noteIndex)], ([cluster]) => cluster?.label ?? '')
  }

  bibliography(): BibliographyEntry[] {
    this.#leaveOutUncited()
    const made = this.#processor.makeBibliography()
    if (!made) return []
    const [{ entry_ids: ids }, entries] = made
    return entries.map((html, index) => {
      const content = html
        .trim()
        .replace(/^<div class="csl-entry">([\s\S]*)<\/div>$/, '$1')
        .replace(/<div class="csl-(?:left-margin|right-inline)">([\s\S]*?)<\/div>/g, '$1 ')
      return { id: ids[index]?.[0]?.slice(ID_PREFIX.length) ?? `ref-${index}`, children: cslHtmlToInlines(content) }
    })
  }

  /** "Smith and Doe (2020)": the author is one cluster, and the rest another. */
  #citeInSentence(item: ProcessorItem): FormattedCitation {
    const author = this.#add([{ ...item, 'author-only': true }], 0)
    const rest = this.#add([{ ...item, 'suppress-author': true }], 0)
    return this.#formatted([author, rest], () => {
      const names = this.#namesAuthorsWithAnd ? author.label.replaceAll(' & ', ' and ') : author.label
      const { label } = rest
      return [names, label === '' || label.startsWith('(') ? label : `(${label})`].filter(Boolean).join(' ')
    })
  }

  #formatted(clusters: readonly Cluster[], labelOf: (clusters: readonly Cluster[]) => string) {
    return {
      label: labelOf(clusters),
      onUpdate: (listener: (label: string) => void) => {
        for (const { listeners } of clusters) listeners.push(() => listener(labelOf(clusters)))
      },
    }
  }

  #add(citationItems: ProcessorItem[], noteIndex: number): Cluster {
    const keys = citationItems.map(({ id }) => id.slice(ID_PREFIX.length)).join('; ')
    const citationID = `c${this.#clusters.length + 1}`
    const given: ProcessorCluster = { citationID, citationItems, properties: { noteIndex } }
    const added: Cluster = { given, keys, label: '', listeners: [] }
    this.#clusters.push(added)
    const known = this.#ahead && CSL.ASSUME_ALL_ITEMS_REGISTERED
    const [, changed] = this.#processor.processCitationCluster(given, this.#before, [], known)
    this.#before.push([citationID, noteIndex])
    for (const [place, html] of changed) this.#revise(place, html)
    return added
  }

  #revise(place: number, html: string): void {
    const revised = this.#clusters[place]
    if (!revised) return
    revised.label = cslHtmlToText(html).replaceAll(NO_WORDS, '').replaceAll(NO_WORK, revised.keys)
    for (const tell of revised.listeners) tell()
  }

  /** A text may list works that it doesn't cite. Those stand in no bibliography, and nothing has to be told apart from them. */
  #leaveOutUncited(): void {
    const clusters = this.#clusters.map(({ given }) => given)
    const cited = new Set(clusters.flatMap(({ citationItems }) => citationItems.map(({ id }) => id)))
    if (!this.#ahead || this.#ahead.every((id) => cited.has(id))) return
    this.#processor.updateItems([])
    const labels = this.#processor.rebuildProcessorState(clusters, 'html', [])
    for (const [place, [, , html]] of labels.entries()) this.#revise(place, html)
  }
}

export const citationKit: CitationKit = { CitationEngine, bundledCslStyle, BUNDLED_CSL_LOCALE_EN_US }
