import type { SiteParts } from '../site-chrome'
import { SITE_ORIGIN } from '../site-model/site-path'
import { KpiBoardView } from './kpi-board'
import { siteIcon } from './site-icons'

/** What a company's stored pages can use on this page. */
export const companyPageParts: SiteParts = {
  icon: siteIcon,
  // Stored pages name their pictures from the top of the web site.
  assetOrigin: SITE_ORIGIN,
  kpiBoard: KpiBoardView,
  reportError: ({ message }) => console.error('[company page]', message),
}
