import { cleanSitePath, SITE_ORIGIN } from './site-path'

type LinkTarget =
  | { readonly to: 'page'; readonly path: string }
  /** A page that only the platform's web site has. */
  | { readonly to: 'web-site'; readonly address: string }

const ON_WEB_SITE = /^\/(?:portal\/c|b)\//

/** Where a link of a company's site leads, by its address as it is written; null leaves it to the browser. */
export function linkTarget(written: string): LinkTarget | null {
  if (written.startsWith('?')) return { to: 'page', path: '/' }
  const path = cleanSitePath(written)
  if (path === null) return null
  return ON_WEB_SITE.test(path) ? { to: 'web-site', address: SITE_ORIGIN + written } : { to: 'page', path }
}
