import { tlds } from '@hapi/tlds'
import { settings } from '@quendal/settings'
import { nameAsSeen } from '../name-as-seen'
import { isWithinDomain } from '../own-domains'
import { letterFields } from './plain-letter'
import { dialledBy, isOneNumber, numberIn } from './telephone'

/** Scripts without capitals are written up to Latin letters without a blank: "northwind.com에서" names that site. */
const SITE = String.raw`(?:[\p{LC}\d][\p{LC}\d-]*\.)+(?:xn--[a-z\d-]+|\p{LC}{2,})(?![\p{LC}\d_])`
const REST = String.raw`[^\s<>]*[^\s<>()[\],.;:!?'"„“”»«…、。，）」]`
/**
 * An address with its beginning, one of a person, or what looks like the name of a site. Each begins where a word does, so that
 * no long one is read more than once; the look-aheads spare most places the look back.
 */
const LIKE_AN_ADDRESS = new RegExp(
  [
    String.raw`(?:https?://|(?<![\p{LC}\d])www\.)${REST}`,
    String.raw`(?=[\p{LC}\d])(?<![\p{LC}\d][.&'*+=_~-]*)[\p{LC}\d.&'*+=_~-]+@${SITE}`,
    String.raw`(?=[\p{LC}\d])(?<![\p{LC}\d][_.@/]?-*)${SITE}(?:[/?#:]${REST})?`,
  ].join('|'),
  'giu',
)
const FIRST_SITE = new RegExp(`^(?:https?://)?(${SITE})`, 'iu')
const PERSON = /^[^/?#:]+@/
const BEGINNING = /^(?:https?:|www\.)/i
/** Nothing else is said, so no honest word is lost with it. */
const WHOLE_ADDRESS_ALONE = /^[^\p{L}\d]*(?:https?:|www\.)\S+[^\p{L}\d]*$/iu
/** Nobody reads on to what stands behind a longer one. */
const LONGEST = 60

/** Hardly anything but a site ends so, also without a page of it. Of other endings, many are those of files, too. */
const SITES_OWN_ENDING =
  /\.(?:com|org|net|gov|edu|bank|shop|online|biz|dev|example|eu|uk|ie|de|at|ch|fr|be|nl|it|es|pt|pl|cz|sk|hu|ro|bg|gr|dk|se|fi|ru|xn--p1ai|ua|tr|il|au|nz|ca|br|mx|ar|za|jp|kr|cn|tw|hk|sg)$/
/** They only look like the names of sites. */
const NO_SITES = [
  // "Dr.Kim" and "M.Sc": a blank is missing.
  /^(?:\p{L}{1,4}\.)+(?!Com\b)\p{Lu}\p{Ll}+(?![.-]?[\p{L}\d])/u,
  // "p.es." and "c.ca"
  /^\p{L}\.\p{L}{2}$/u,
  // "ASP.NET" and "Paint.NET"
  /^(?:\p{L}{1,4}|\p{L}+\p{Ll})\.NET\b/u,
]
/** "main.rs/lib.rs" */
const TWO_FILES = /^[^/]*(\.\p{L}+)\/[^/]+\1$/iu

/** Signs that nobody sees, and spaces so thin that an address with one of them looks whole. */
const UNSEEN = /[\p{Default_Ignorable_Code_Point}\u2005\u2006\u2008-\u200a\u202f]/gu

/** All whom a letter goes to. */
function receiversOf(href: string): readonly string[] {
  const fields = letterFields(href)
  return ['to', 'cc', 'bcc']
    .flatMap((name) => fields.getAll(name))
    .flatMap((receivers) => receivers.split(','))
    .map((receiver) => receiver.trim())
    .filter(Boolean)
}

const parsed = (address: string) => URL.parse(address.replace(/^\s*\/\//, 'https://'))
const withScheme = (named: string) => (/^https?:/i.test(named) ? named : `https://${named}`)

/** The site that people read in an address. Of "northwind.example@eve.example" they read the first one. */
function siteRead(named: string): string {
  const read = FIRST_SITE.exec(named)?.[1] ?? named
  const [written, seen] = [read, nameAsSeen(read)].map((address) => parsed(withScheme(address)))
  if (written?.username) return written.username
  // A name in another script is read as it is, unless all its letters look like Latin ones.
  return (seen?.hostname.includes('xn--') ? written : seen)?.hostname ?? ''
}

/** That of a person's mail address too. */
const siteOf = (named: string) => siteRead(named.replace(PERSON, ''))

/** Whether it is an address indeed, and not "Node.js/Express" or "logo@2x.png", which only the list of all endings can tell. */
function isAddress(like: string): boolean {
  if (BEGINNING.test(like)) return true
  const isPerson = PERSON.test(like)
  if (!isPerson && NO_SITES.some((pattern) => pattern.test(like))) return false
  const site = siteOf(like)
  const isWithPage = like.includes('/') && !TWO_FILES.test(like)
  return SITES_OWN_ENDING.test(site) || ((isPerson || isWithPage) && tlds.has(site.slice(site.lastIndexOf('.') + 1)))
}

const addressesIn = (words: string) => (words.match(LIKE_AN_ADDRESS) ?? []).filter(isAddress)

/** Below the platform's own domain lie the sites of companies. */
const holds = (domain: string, host: string) =>
  domain === host || (domain !== settings.apexDomain && isWithinDomain(host, domain))

/** Whether one holds the other. "www.northwind.example" names all of that site, "shop.northwind.example" too. */
function isOneSite(...hosts: readonly [string, string]): boolean {
  const [one, other] = hosts.map((host) => host.replace(/^www\./, '')) as [string, string]
  return holds(one, other) || holds(other, one)
}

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

  const isMeant = (named: string, target: string) =>
    isLetter && PERSON.test(named)
      ? target.toLowerCase() === named.toLowerCase()
      : isOneSite(siteOf(named), siteOf(target))
  /** Whether these are all the addresses to which the link leads, and no others. */
  const areMeant = (named: readonly string[]) =>
    named.every((one) => targets.some((target) => isMeant(one, target))) &&
    (named.length === 0 || targets.every((target) => named.some((one) => isMeant(one, target))))

  const words = written.replace(UNSEEN, '')
  const seen = addressesIn(nameAsSeen(words))
  // Signs that look like others can make an address of what is none.
  if (seen.length > addressesIn(words.toLowerCase()).length && !areMeant(seen)) return instead
  if (areMeant(addressesIn(words))) return mayBeTurned(written) ? words : undefined
  if (WHOLE_ADDRESS_ALONE.test(words)) return instead
  const beside = ` (${instead})`
  return words.replace(LIKE_AN_ADDRESS, (named, place: number) => {
    if (!isAddress(named) || (!isLetter && isMeant(named, instead))) return named
    if (isLetter || named.length > LONGEST) return instead
    // What is copied from a copy has it already.
    return words.startsWith(beside, place + named.length) ? named : named + beside
  })
}
