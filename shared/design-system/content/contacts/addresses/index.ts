// E-mail, web and postal addresses and social handles, without any React.
import { formatCount } from '@quendal/kit/format'

export { mailtoHref, type ParsedEmail, parseEmail } from './email'
export { type ParsedSocial, type PlatformKey, parseSocial, platformKey, SOCIAL_PLATFORMS } from './social'
export { addressLines, addressText, mapsHref, type ParsedUrl, parseUrl, webSearchHref } from './web-address'

/** Such as "12.3k"; what is no number stays as it is. */
export const compactCount = (value: unknown): string =>
  typeof value === 'number' && Number.isFinite(value) ? formatCount(value, { style: 'compact' }) : String(value)
