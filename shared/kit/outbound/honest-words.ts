import { nameAsSeen } from '../name-as-seen'
import { isWithinDomain } from '../own-domains'
import { letterFields } from './plain-letter'

// It begins at the beginning of a word alone, so that no long one is read more than once.
const MAIL_ADDRESS = /(?<![^\s<>()[\],;:"@])[^\s<>()[\],;:"@]+@[^\s<>()[\],;:"@]+\.[^\s<>()[\],;:"@.]+/
// Without its beginning, an address is known by its path, and stands alone: "README.md" and "Node.js" name no sites.
const WEB_ADDRESS = /(?:https?:\/\/|\bwww\.|^(?:[a-z\d-]+\.)+[a-z]{2,}\/(?=\S+$))[^\s<>]*[^\s<>()[\],.;:!?'"]/i

/** All whom a letter goes to. */
function receiversOf(href: string): readonly string[] {
  const fields = letterFields(href)
  return ['to', 'cc', 'bcc'].flatMap((name) => fields.getAll(name)).filter(Boolean)
}

const hostOf = (address: string) => URL.parse(address)?.hostname ?? ''
const withScheme = (named: string) => (/^https?:/i.test(named) ? named : `https://${named}`)

/** "www.northwind.example" names all of that site, "shop.northwind.example" too. */
const siteOf = (host: string) => host.replace(/^www\./, '')

/** An address that the words hold, also where signs stand in it that nobody sees, or others that look like its own. */
const namedIn = (words: string, pattern: RegExp) => (pattern.exec(words) ?? pattern.exec(nameAsSeen(words)))?.[0]

const TURNS = /[\u061c\u200f\u202b\u202e\u2067\u2068]/

/** Whether signs that nobody sees may have the words read as another address than the letters in their order. */
const mayBeTurned = (words: string) => TURNS.test(words) && /[a-z][.@]|[.@][a-z]/.test(nameAsSeen(words))

/**
 * What a link says in the place of words that name another address than its own; nothing where its words may stand. People
 * go where the words say, and write to whom they name.
 */
export function honestWords(words: string, href: string): string | undefined {
  if (/^mailto:/i.test(href)) {
    const named = namedIn(words, MAIL_ADDRESS)
    const receivers = receiversOf(href)
    if (mayBeTurned(words)) return receivers.join(', ')
    const isHonest = receivers.every((receiver) => receiver.toLowerCase() === named?.toLowerCase())
    return named === undefined || isHonest ? undefined : receivers.join(', ')
  }
  const named = namedIn(words, WEB_ADDRESS)
  const host = hostOf(href)
  if (host !== '' && mayBeTurned(words)) return host
  if (named === undefined || host === '') return undefined
  const [said, site] = [siteOf(hostOf(withScheme(named))), siteOf(host)]
  return isWithinDomain(said, site) || isWithinDomain(site, said) ? undefined : host
}
