import { isWithinDomain, OWN_DOMAINS } from '../../pages/own-domains'
import { anyOf, escapeRegExp, wordList } from '../../texts/text-patterns'
import { nameAsWords } from './code-names'
import { type Construct, rewrite } from './construct'
import { isId } from './ids'
import type { Shelf } from './shelf'

const LINK_CHARACTERS = String.raw`[^\s\u200b<>"')\]]+`
const BARE_OWN_ADDRESS = String.raw`(?<![\w-]\.?)(?:[\w-]+\.)*${anyOf(OWN_DOMAINS.map(escapeRegExp))}/`
const SYSTEM_FOLDER = `${anyOf(wordList('home usr etc var tmp opt bin mnt dev proc users'))}/`
const QUERY = String.raw`\?${LINK_CHARACTERS}`
const FURTHER_SEGMENTS = String.raw`(?:/[\w.~%-]+)+/?(?:${QUERY})?(?:#[\w-]+)?`

export const RAW_WEB_LINK: Construct = {
  pattern: new RegExp(String.raw`(?:\bhttps?://|\bwww\.|${BARE_OWN_ADDRESS})${LINK_CHARACTERS}`, 'gi'),
}

export const APP_PATH: Construct = {
  pattern: new RegExp(String.raw`(?<![\w/.:~-])/(?!${SYSTEM_FOLDER})[a-z][\w-]*(?:${FURTHER_SEGMENTS}|${QUERY})`, 'gi'),
}

/** The end of the sentence, quotation or inline code that the link stands in. */
const CLOSING_RUN = /(?<![.,;:!?`”])[.,;:!?`”]+$/

const WEB_ADDRESS = /^(https?:\/\/)?([^\s/?#:@]+)(?::\d+)?([/?#]\S*)?$/i
/** Behind "https://" every name is a host, in whatever script. */
const HOST_BY_ITSELF = /^localhost$|[^.]\.[^.\d][^.]+$/i
const LONGEST_PAGE_NAME = 30

/** The text with words in place of its links. They go on the shelf, or a host would be taken for a code name. */
export function nameLinks(text: string, shelf: Shelf): string {
  const inWords = ([match]: RegExpExecArray) => {
    const link = match.replace(CLOSING_RUN, '')
    return shelf.holdToTheEnd(linkAsWords(link)) + match.slice(link.length)
  }
  return rewrite(rewrite(text, RAW_WEB_LINK, inWords), APP_PATH, inWords)
}

/** Another site is named by its host, a page of our own as "the Tasks page". */
export function linkAsWords(link: string): string {
  const [, scheme, name = '', path = '/'] = WEB_ADDRESS.exec(link.trim()) ?? []
  const host = scheme || HOST_BY_ITSELF.test(name) ? name.replace(/^www\./i, '') : undefined
  if (host && !OWN_DOMAINS.some((domain) => isWithinDomain(host.toLowerCase(), domain))) return host
  const page = pageNameOf(host ? path : link.trim())
  if (page.length > 1) return `the ${nameAsWords(page)} page`
  return host ?? 'the linked page'
}

/** The last segment of the path before the first id. */
function pageNameOf(path: string): string {
  const [bare = ''] = path.split(/[?#]/, 1)
  const segments = bare.split('/').filter(Boolean)
  const firstId = segments.findIndex(looksLikeId)
  return (firstId === -1 ? segments.at(-1) : segments[firstId - 1]) ?? ''
}

function looksLikeId(segment: string): boolean {
  return segment.length > LONGEST_PAGE_NAME || /^(?:\d+|(?=[a-z]*\d)[a-z\d]{4,})$/i.test(segment) || isId(segment)
}
