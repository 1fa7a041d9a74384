/** What we call of the citation processor, which brings no types. */
declare module 'citeproc' {
  export interface ProcessorItem {
    id: string
    locator?: string | undefined
    label?: string | undefined
    suffix?: string | undefined
    'suppress-author'?: boolean
    'author-only'?: boolean
  }

  export interface ProcessorCluster {
    citationID: string
    citationItems: ProcessorItem[]
    properties: { noteIndex: number }
  }

  export interface ProcessorSystem {
    retrieveLocale(tag: string): string
    retrieveItem(id: string): unknown
  }

  class Engine {
    constructor(system: ProcessorSystem, style: object, language: string, forceLanguage: boolean)
    readonly opt: { readonly xclass: string }
    /** `ambigcites` finds citations by how they look, `namereg` finds names by the family name. */
    readonly registry: { readonly ambigcites: object; readonly namereg: { readonly namereg: object } }
    setOutputFormat(format: 'html'): void
    /** Gives the texts of all clusters that changed, by their places. */
    processCitationCluster(
      cluster: ProcessorCluster,
      before: [id: string, noteIndex: number][],
      after: [id: string, noteIndex: number][],
      flag?: number,
    ): [unknown, [place: number, html: string, id: string][]]
    /** Tells these works apart, and forgets all others. */
    updateItems(ids: readonly string[]): void
    /** Begins anew with these citations, and gives the text of each. */
    rebuildProcessorState(
      clusters: readonly ProcessorCluster[],
      format: 'html',
      uncited: readonly string[],
    ): [id: string, noteIndex: number, html: string][]
    makeBibliography(): false | [{ entry_ids: string[][] }, string[]]
  }

  const processor: {
    readonly Engine: typeof Engine
    /** For a citation whose works `updateItems` was given. */
    readonly ASSUME_ALL_ITEMS_REGISTERED: number
    /** Reads a style or a locale, whose text may be XML or JSON. */
    setupXml(text: string): { readonly dataObj: object }
  }
  export default processor
}
