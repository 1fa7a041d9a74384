import { recordsOf } from '@quendal/data/stored-values'
import { type PlatformKey, parseUrl, platformKey, SOCIAL_PLATFORMS } from '@quendal/design-system/contacts/addresses'
import { ownValue } from '@quendal/kit/own-value'
import { checkedSiteAddress } from './checked-address'
import { textOrNull } from './texts'

interface SocialLink {
  readonly key: PlatformKey
  readonly label: string
  /** An address such as the field asks for. */
  readonly example: string
  readonly mark: string
}

const socialLink = (key: PlatformKey, path: string, mark: string = key): SocialLink => {
  const { name, hosts } = SOCIAL_PLATFORMS[key]
  return { key, label: name, example: `https://${hosts[0]}${path}`, mark }
}

/** The profiles that a company fills in, in this order. */
export const SOCIAL_LINKS: readonly SocialLink[] = [
  socialLink('instagram', '/yourcompany'),
  socialLink('facebook', '/yourcompany'),
  socialLink('linkedin', '/company/yourcompany'),
  socialLink('x', '/yourcompany'),
  socialLink('youtube', '/@yourcompany'),
  socialLink('tiktok', '/@yourcompany'),
  socialLink('yelp', '/biz/yourcompany'),
  socialLink('google', '/yourcompany', 'google_business_profile'),
]

const socialLinkByKey = (key: string): SocialLink | undefined => SOCIAL_LINKS.find((link) => link.key === key)

const keysByHost = (keys: readonly PlatformKey[]): Readonly<Record<string, PlatformKey>> =>
  Object.fromEntries(keys.flatMap((key) => SOCIAL_PLATFORMS[key].hosts.map((host) => [host, key])))

const NETWORKS = ['instagram', 'facebook', 'linkedin', 'x', 'youtube', 'tiktok', 'yelp'] as const

/** The key of the network at each host. */
export const SOCIAL_HOSTS = keysByHost(NETWORKS)
const NAMED_HOSTS = keysByHost([...NETWORKS, 'pinterest', 'threads'])

const hostOf = (address: string) =>
  URL.parse(address)
    ?.hostname.toLowerCase()
    .replace(/^www\./, '')

/** The display name of the network that the address lies on. */
export function socialNetworkOf(address: string): string | null {
  const key = ownValue(NAMED_HOSTS, hostOf(address))
  return key ? SOCIAL_PLATFORMS[key].name : null
}

/** An address as people read it, without its scheme. */
export const webAddressLabel = (address: string): string => parseUrl(address.replace(/^(?:mailto|tel):/i, '')).display

interface CompanyLink {
  readonly label: string
  readonly href: string
  /** The key of the platform's mark. */
  readonly mark: string | null
}

/**
 * The company's links, each address once: first those it has filled in, then those of its footer. Its web site is not
 * among them, since it has a place of its own.
 */
export function companyLinks(
  filledIn: unknown,
  website: string | null,
  footerLinks: readonly { readonly label: string; readonly href: string }[],
): CompanyLink[] {
  const sameAddress = (href: string) => href.replace(/\/$/, '').toLowerCase()
  const seen = new Set(website ? [sameAddress(website)] : [])
  return [...recordsOf(filledIn), ...footerLinks].flatMap(({ label, href }) => {
    const address = checkedSiteAddress(href)
    if (!address || seen.has(sameAddress(address))) return []
    seen.add(sameAddress(address))
    const text = textOrNull(label) ?? socialNetworkOf(address) ?? webAddressLabel(address)
    return [{ label: text, href: address, mark: markOf(text, address) }]
  })
}

const MARKED_HOSTS = keysByHost(Object.keys(SOCIAL_PLATFORMS) as PlatformKey[])

function markOf(label: string, address: string): string | null {
  const key = ownValue(MARKED_HOSTS, hostOf(address)) ?? platformKey(label)
  return key && (socialLinkByKey(key)?.mark ?? key)
}
