import { settings } from '@quendal/settings'

const platformHosts = [settings.web, settings.chat, settings.database].map((origin) => new URL(origin).hostname)

/** The domains that this copy was built for. A local platform's lie on this computer, a published one's don't. */
export const PLATFORM_DOMAINS: readonly string[] = [...new Set([settings.apexDomain, ...platformHosts])]

/**
 * The platform's domains: addresses on them and on their subdomains are our own pages, not another site.
 * The release site is not among them, since a deployment may keep its releases with someone else.
 */
export const OWN_DOMAINS: readonly string[] = [...PLATFORM_DOMAINS, 'localhost']

/** The `utm_source` by which another site sees that a visit came from the platform. */
export const UTM_SOURCE = settings.apexDomain

/** The photo library's terms ask for the name that is registered with it, in place of our domain. */
export const PHOTO_LIBRARY = { domain: 'unsplash.com', applicationName: 'orvek' } as const

/** Whether the host is the domain or one of its subdomains; both in lower case. */
export function isWithinDomain(host: string, domain: string): boolean {
  return host === domain || host.endsWith(`.${domain}`)
}
