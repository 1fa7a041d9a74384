import { ownValue } from '@quendal/kit/own-value'
import { hasWebScheme, parseUrl } from './web-address'

interface SocialPlatform {
  readonly name: string
  /** A subdomain counts too. */
  readonly hosts: readonly string[]
  profile(handle: string): string
  /** Reads the handle from an address's path. */
  handleFromPath(segments: readonly string[]): string | undefined
  /** Stands before a handle where it is shown. */
  readonly sigil: '' | '@'
}

type Segments = readonly string[]

const first = ([segment]: Segments) => segment
const secondAfter =
  (...words: string[]) =>
  ([word = '', segment]: Segments) =>
    words.includes(word) ? segment : undefined
const marked = ([segment]: Segments) => (segment?.startsWith('@') ? segment.slice(1) : undefined)

function platform(
  name: string,
  hosts: readonly string[],
  path: string,
  handleFromPath: SocialPlatform['handleFromPath'],
  sigil: SocialPlatform['sigil'] = '',
): SocialPlatform {
  return { name, hosts, profile: (handle) => `https://${hosts[0]}/${path}${handle}`, handleFromPath, sigil }
}

export const SOCIAL_PLATFORMS = {
  linkedin: platform('LinkedIn', ['linkedin.com'], 'in/', secondAfter('in', 'company', 'school')),
  x: platform('X', ['x.com', 'twitter.com'], '', first, '@'),
  instagram: platform('Instagram', ['instagram.com'], '', first, '@'),
  facebook: platform('Facebook', ['facebook.com', 'fb.com'], '', first),
  youtube: platform(
    'YouTube',
    ['youtube.com', 'youtu.be'],
    '@',
    (segments) => marked(segments) ?? secondAfter('c', 'channel', 'user')(segments),
    '@',
  ),
  tiktok: platform('TikTok', ['tiktok.com'], '@', marked, '@'),
  github: platform('GitHub', ['github.com'], '', first, '@'),
  pinterest: platform('Pinterest', ['pinterest.com'], '', first, '@'),
  threads: platform('Threads', ['threads.com', 'threads.net'], '@', marked, '@'),
  reddit: platform('Reddit', ['reddit.com'], 'user/', (segments) => {
    const [word, name] = segments
    return word === 'r' && name ? `r/${name}` : secondAfter('u', 'user')(segments)
  }),
  yelp: platform('Yelp', ['yelp.com'], 'biz/', secondAfter('biz')),
  google: platform('Google', ['g.page', 'business.google.com'], '', first),
} as const satisfies Record<string, SocialPlatform>

export type PlatformKey = keyof typeof SOCIAL_PLATFORMS

const PLATFORM_ALIASES: Readonly<Record<string, PlatformKey>> = {
  twitter: 'x',
  'x.com': 'x',
  fb: 'facebook',
  ig: 'instagram',
  li: 'linkedin',
  yt: 'youtube',
  google_business: 'google',
  'google business': 'google',
  gbp: 'google',
}

/** The platform that a word means. */
export function platformKey(hint?: string | null): PlatformKey | null {
  const word = hint?.trim().toLowerCase() ?? ''
  if (Object.hasOwn(SOCIAL_PLATFORMS, word)) return word as PlatformKey
  return ownValue(PLATFORM_ALIASES, word) ?? null
}

export interface ParsedSocial {
  readonly platform: PlatformKey | 'other'
  readonly platformName: string
  readonly handle: string | null
  readonly display: string
  readonly href: string | null
}

const platformOfHost = (domain: string): PlatformKey | undefined =>
  (Object.keys(SOCIAL_PLATFORMS) as PlatformKey[]).find((key) =>
    SOCIAL_PLATFORMS[key].hosts.some((host) => domain === host || domain.endsWith(`.${host}`)),
  )

/** A handle is never further back than in the second. */
const firstSegments = (path: string): string[] => /^\/*([^/]*)\/*([^/]*)/.exec(path)?.slice(1).filter(Boolean) ?? []

function decoded(segment: string): string {
  try {
    return decodeURIComponent(segment)
  } catch {
    // A stray percent sign: the segment then says what it says.
    return segment
  }
}

/** A profile, given as an address, as "@jane" or as a bare handle with a word for its platform. */
export function parseSocial(value: string, platformHint?: string | null): ParsedSocial {
  const trimmed = value.trim()
  const hinted = platformKey(platformHint)
  const { href, domain, display } = parseUrl(trimmed)

  if (href && (hasWebScheme(trimmed) || trimmed.includes('/'))) {
    const key = platformOfHost(domain) ?? hinted
    if (!key) return { platform: 'other', platformName: domain, handle: null, display, href }
    const { name, handleFromPath, sigil } = SOCIAL_PLATFORMS[key]
    const segments = firstSegments(new URL(href).pathname).map(decoded)
    const handle = handleFromPath(segments) || null
    return { platform: key, platformName: name, handle, display: handle ? sigil + handle : display, href }
  }

  const handle = trimmed.replace(/^@/, '')
  if (!hinted) {
    const platformName = platformHint?.trim() || 'Profile'
    return { platform: 'other', platformName, handle, display: `@${handle}`, href: null }
  }
  const { name, sigil, profile } = SOCIAL_PLATFORMS[hinted]
  return {
    platform: hinted,
    platformName: name,
    handle,
    display: sigil + handle,
    href: handle ? profile(handle) : null,
  }
}
