import { isWebAddress } from '@quendal/kit/outbound'
import { cslLocaleTag, cslStyleId } from '../settings/citation-names'
import type { CitationKit } from './citation-kit'

const CSL_STYLE_REPOSITORY = 'https://raw.githubusercontent.com/citation-style-language/styles/master'
const CSL_LOCALE_REPOSITORY = 'https://raw.githubusercontent.com/citation-style-language/locales/master'

/** The text at an address; nothing when there is none. */
export type CslFetcher = (address: string) => Promise<string | undefined>

/** A server that accepts and stays silent must not hold up a document for ever. */
const LONGEST_WAIT_MS = 10_000

export const defaultCslFetcher: CslFetcher = async (address) => {
  if (typeof fetch !== 'function') return undefined
  const answer = await fetch(address, { signal: AbortSignal.timeout(LONGEST_WAIT_MS) })
  return answer.ok ? await answer.text() : undefined
}

const PARENT = /<link\b(?=[^<>]*\srel="independent-parent")[^<>]*\shref="([^"]*)"/
const MOST_STEPS = 3

/** A name never leads out of the repository, whatever dots it has. */
function styleAddress(id: string): string {
  if (isWebAddress(id)) return id
  const parts = id.split('/').filter((part) => part !== '.' && part !== '..')
  return `${CSL_STYLE_REPOSITORY}/${parts.map(encodeURIComponent).join('/')}.csl`
}

/** A style by its name, id or address. A dependent one is only a name for another, which is loaded in its place. */
export async function loadCslStyle(
  name: string,
  { bundledCslStyle }: Pick<CitationKit, 'bundledCslStyle'>,
  fetcher: CslFetcher = defaultCslFetcher,
): Promise<string | undefined> {
  let id = cslStyleId(name)
  for (let step = 0; step <= MOST_STEPS; step++) {
    const style = bundledCslStyle(id) ?? (await fetcher(styleAddress(id)))
    const parent = style?.includes('<citation') ? undefined : PARENT.exec(style ?? '')?.[1]
    if (parent === undefined) return style
    id = parent.split('/').at(-1) ?? ''
  }
  return undefined
}

export async function loadCslLocale(
  language: string,
  { BUNDLED_CSL_LOCALE_EN_US }: Pick<CitationKit, 'BUNDLED_CSL_LOCALE_EN_US'>,
  fetcher: CslFetcher = defaultCslFetcher,
): Promise<string | undefined> {
  const tag = cslLocaleTag(language)
  return tag === 'en-US'
    ? BUNDLED_CSL_LOCALE_EN_US
    : fetcher(`${CSL_LOCALE_REPOSITORY}/locales-${encodeURIComponent(tag)}.xml`)
}
