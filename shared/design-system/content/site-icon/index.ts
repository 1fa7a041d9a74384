export { publicSiteHostname, siteHostname } from './host-names'
export { resolveSiteIcon } from './resolve-site-icon'
export { SiteIcon, type SiteIconProps } from './site-icon'
