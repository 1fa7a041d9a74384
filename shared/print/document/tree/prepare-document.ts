// All that a document needs before it is written: its citations' style, and its formulas.
import { isWebAddress } from '@quendal/kit/outbound'
import { ownValue } from '@quendal/kit/own-value'
import { typesetMathBatch } from '../../math/typeset-batch'
import { mentionedKeys, scanCitationKeys } from '../citations/citation-group'
import type { CitationKit } from '../citations/citation-kit'
import { citeInWorker } from '../citations/cite-in-worker'
import { type CslFetcher, loadCslLocale, loadCslStyle } from '../citations/csl-sources'
import type { CslTexts } from '../citations/document-citations'
import { loadCitationKit } from '../citations/load-citation-kit'
import { cslStyleId } from '../settings/citation-names'
import type { RecordNotice } from '../settings/document-notice'
import type { DocumentReference } from '../settings/document-settings'
import { splitFrontmatter } from '../settings/front-matter'
import { resolveSettings } from '../settings/resolve-settings'
import { collectMath } from './collect-math'
import type { DocumentTree } from './document-tree'
import { type ParseDocumentOptions, parseDocument } from './parse-document'

export interface PrepareDocumentOptions extends ParseDocumentOptions {
  /** Reads styles and locales that don't come with the application. */
  readonly cslFetcher?: CslFetcher
  /**
   * Whether the style may come from the address that the text names, whose site would hear of the reader. By default it may
   * only outside of a page, where there is none.
   */
  readonly mayLoadStyle?: (address: string) => boolean | Promise<boolean>
  /** Finds references that the text cites and doesn't list. */
  readonly resolveReferences?: (keys: readonly string[]) => Promise<readonly DocumentReference[]>
}

/** A document is written without what can't be had: the parser says so, and puts something else in its place. */
const orNothing = <Value>(work: Promise<Value> | undefined): Promise<Value | undefined> | undefined =>
  work?.catch(() => undefined)

const MOST_TEX = 78

export async function typesetDocumentMath(tree: DocumentTree, onNotice?: RecordNotice): Promise<DocumentTree> {
  const formulas = collectMath(tree)
  if (formulas.length === 0) return tree
  const math = await typesetMathBatch(formulas)
  const notices = [...tree.notices]
  const told = new Set<string>()
  for (const [key, { error }] of math) {
    if (error === undefined || told.has(error)) continue
    told.add(error)
    const tex = key.slice(key.indexOf(':') + 1)
    const notice = {
      code: 'math-error',
      message: `A formula could not be typeset (${error}): ${tex.slice(0, MOST_TEX)}`,
      remedy: 'Fix the TeX in that formula; it prints as source until it parses.',
    }
    notices.push(notice)
    onNotice?.(notice)
  }
  return { ...tree, math, notices }
}

async function loadCsl(
  kit: CitationKit,
  style: string,
  language: string,
  { csl = {}, cslFetcher, mayLoadStyle = () => typeof location === 'undefined' }: PrepareDocumentOptions,
): Promise<CslTexts> {
  const hasStyle = csl.styles !== undefined && Object.hasOwn(csl.styles, style)
  const mayLoad = !hasStyle && (!isWebAddress(style) || (await mayLoadStyle(style)))
  const [loaded, locale = csl.locale] = await Promise.all([
    mayLoad ? orNothing(loadCslStyle(style, kit, cslFetcher)) : undefined,
    csl.locale === undefined ? orNothing(loadCslLocale(language, kit, cslFetcher)) : undefined,
  ])
  return {
    styles: { ...csl.styles, ...(loaded !== undefined && { [style]: loaded }) },
    ...(locale !== undefined && { locale }),
  }
}

/** A style from somewhere writes its citations in a worker. One that can't be used there isn't used at all. */
async function withSafeStyle(
  source: string,
  style: string,
  options: ParseDocumentOptions,
): Promise<ParseDocumentOptions> {
  const { onNotice: _, citationKit: kit, csl, ...others } = options
  const given = ownValue(csl?.styles ?? {}, style)
  const isOurs = given === undefined || given === kit?.bundledCslStyle(style)
  if (isOurs || !kit || typeof Worker === 'undefined') return options
  const citationKit = await citeInWorker(kit, (citing) =>
    parseDocument(source, { ...others, ...(csl && { csl }), citationKit: citing }),
  )
  return citationKit ? { ...options, citationKit } : { ...options, csl: { ...csl, styles: {} } }
}

/** Reads a text as a document that is ready to be written. */
export async function prepareDocument(source = '', options: PrepareDocumentOptions = {}): Promise<DocumentTree> {
  const { data, body } = splitFrontmatter(source)
  // The words of citations are fetched only for a language that the text itself names.
  const settings = resolveSettings(data, [], { ...options, lang: undefined })
  const known = new Set(settings.references.map(({ id }) => id))
  const keys = new Set([...scanCitationKeys(body), ...mentionedKeys(body, (key) => known.has(key))])
  const missing = [...keys].filter((key) => !known.has(key))

  const kit = options.citationKit ?? (keys.size > 0 ? await orNothing(loadCitationKit()) : undefined)
  const style = cslStyleId(settings.citationStyle)
  const [csl = options.csl, found = []] = await Promise.all([
    kit && keys.size > 0 ? loadCsl(kit, style, settings.lang, options) : undefined,
    missing.length > 0 ? orNothing(options.resolveReferences?.(missing)) : undefined,
  ])
  const parsing = {
    ...options,
    references: [...(options.references ?? []), ...found],
    ...(csl && { csl }),
    ...(kit && { citationKit: kit }),
  }
  const tree = parseDocument(source, await withSafeStyle(source, style, parsing))
  return typesetDocumentMath(tree, options.onNotice)
}
