/** The host of what a person or a record calls a site, with or without its scheme. */
export function siteHostname(text: string | null | undefined): string | undefined {
  const site = text?.trim()
  if (!site) return undefined
  return URL.parse(site.includes('://') ? site : `https://${site}`)?.hostname || undefined
}

const SCHEME = /^([a-z][a-z0-9+.-]*):/i
/** "orders.example:8080/new" begins like a scheme, and is none. */
const HOST_AND_PORT = /^[a-z0-9.-]+:\d+(\/|$)/i

/** The same, when a public service can know the host. */
export function publicSiteHostname(text: string | null | undefined): string | undefined {
  const site = text?.trim() ?? ''
  const scheme = HOST_AND_PORT.test(site) ? undefined : SCHEME.exec(site)?.[1]
  if (scheme && !/^https?$/i.test(scheme)) return undefined
  const host = siteHostname(site)
  if (!host?.includes('.') || host.startsWith('[') || /^[\d.]+$/.test(host)) return undefined
  return host.endsWith('.localhost') || host.endsWith('.local') ? undefined : host
}
