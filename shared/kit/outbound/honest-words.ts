import { settings } from '@quendal/settings'
import { nameAsSeen } from '../name-as-seen'
import { isWithinDomain } from '../own-domains'
import { letterFields } from './plain-letter'
import { dialledBy, isOneNumber, numberIn } from './telephone'

// It begins at the beginning of a word alone, so that no long one is read more than once.
const MAIL_ADDRESS =
  /(?<![^\s<>()[\],;:"„“”»«@])[^\s<>()[\],;:"„“”»«@]+@[^\s<>()[\],;:"„“”»«@]+\.(?=\p{L})[^\s<>()[\],;:"„“”»«@.!?…]+/u
// Without its beginning, an address is known by its path, and stands alone, but for signs: "README.md" and "Node.js" name no sites.
const WEB_ADDRESS =
  /(?:https?:\/\/|\bwww\.|(?<=^[^\p{L}\d]{0,9})(?:[a-z\d-]+\.)+[a-z]{2,}\/(?=\S+[^\p{L}\d]{0,9}$))[^\s<>]*[^\s<>()[\],.;:!?'"„“”»«…]/iu
/** The mere name of a site, where it can hardly be that of a file. Some things are called so, too: "Booking.com". */
const SITE_NAME =
  /(?<=^[^\p{L}\d]{0,9})(?:[a-z\d-]+\.)+(?:com|org|gov|edu|eu|uk|de|fr|it|es|nl|at|ch)(?=[^\p{L}\d]{0,9}$)/iu
/** An address with one of them looks whole. */
const THIN_SPACES = /[\u2005\u2006\u2008-\u200a\u202f]/g

/** All whom a letter goes to. */
function receiversOf(href: string): readonly string[] {
  const fields = letterFields(href)
  return ['to', 'cc', 'bcc'].flatMap((name) => fields.getAll(name)).filter(Boolean)
}

const parsed = (address: string) => URL.parse(address.replace(/^\s*\/\//, 'https://'))
const withScheme = (named: string) => (/^https?:/i.test(named) ? named : `https://${named}`)

/** An address that the words hold, also where signs stand in it that nobody sees, or others that look like its own. */
const namedIn = (words: string, pattern: RegExp) => (pattern.exec(words) ?? pattern.exec(nameAsSeen(words)))?.[0]

/** The site that people read in an address. */
function siteRead(named: string): string {
  const [written, seen] = [named, nameAsSeen(named)].map((address) => parsed(withScheme(address)))
  // Of "northwind.example@eve.example" they read the first one.
  if (written?.username) return written.username
  // A name in another script is read as it is, unless all its letters look like Latin ones.
  return (seen?.hostname.includes('xn--') ? written : seen)?.hostname ?? ''
}

/** Below the platform's own domain lie the sites of companies. */
const holds = (domain: string, host: string) =>
  domain === host || (domain !== settings.apexDomain && isWithinDomain(host, domain))

/** Whether one holds the other. "www.northwind.example" names all of that site, "shop.northwind.example" too. */
function isOneSite(...hosts: readonly [string, string]): boolean {
  const [one, other] = hosts.map((host) => host.replace(/^www\./, '')) as [string, string]
  return holds(one, other) || holds(other, one)
}

/** That of a person's mail address too. */
const siteOf = (target: string) => target.slice(target.lastIndexOf('@') + 1).toLowerCase()

/** They have "moc.dniwhtron" read as "northwind.com". */
const TURNS = /[\u061c\u200f\u202b\u202e\u2067\u2068]/

/** Whether signs that nobody sees may have the words read as another address than the letters in their order. */
const mayBeTurned = (words: string) => TURNS.test(words) && /[a-z][.@]|[.@][a-z]/.test(nameAsSeen(words))

/** The number that a link dials, where its words name another one or may be read as another. */
function honestNumber(written: string, dialled: string): string | undefined {
  const named = numberIn(written)
  return named === undefined || (isOneNumber(named, dialled) && !TURNS.test(written)) ? undefined : dialled
}

/**
 * What a link says in the place of words that name another address than its own; nothing where its words may stand. People
 * go where the words say, and write to or call whom they name.
 */
export function honestWords(written: string, href: string): string | undefined {
  const dialled = dialledBy(href)
  if (dialled !== undefined) return honestNumber(written, dialled)
  const isLetter = /^mailto:/i.test(href)
  const targets = isLetter ? receiversOf(href) : [parsed(href)?.hostname ?? ''].filter(Boolean)
  const instead = targets.join(', ')
  if (instead === '') return undefined
  if (mayBeTurned(written)) return instead

  const words = written.replaceAll(THIN_SPACES, '')
  const address = namedIn(words, WEB_ADDRESS)
  const person = address === undefined ? namedIn(words, MAIL_ADDRESS) : undefined
  const named = address ?? person ?? namedIn(words, SITE_NAME)
  if (named === undefined) return undefined
  const site = person === undefined ? siteRead(named) : siteOf(person)
  const isMeant = (target: string) =>
    isLetter && person !== undefined ? target.toLowerCase() === person.toLowerCase() : isOneSite(site, siteOf(target))
  if (targets.every(isMeant)) return undefined
  return address === undefined && !isLetter ? `${named} (${instead})` : instead
}
