import { cn } from '@quendal/design-system/cn'
import { createGlyph, GlobeGlyph, type Glyph, StarGlyph } from '@quendal/icons/glyphs'
import type { IconComponent } from '@quendal/icons/icon-component'
import { PLATFORM_GLYPHS } from '@quendal/icons/platform-glyphs'
import { ownValue } from '@quendal/kit/own-value'
import type { CSSProperties } from 'react'

type MarkGlyph = Glyph | IconComponent

/** The page's own text colour, so that a black logo is seen on a dark page. */
const INK = 'ink'

interface PlatformMark {
  readonly glyph: MarkGlyph
  readonly color: string
}

interface PlatformTile {
  readonly glyph: MarkGlyph
  readonly tile: string
  readonly glyphColor?: string
}

const AtSignGlyph = /* @__PURE__ */ createGlyph('at-sign', [
  ['circle', { cx: 12, cy: 12, r: 4 }],
  ['path', { d: 'M16 8v5a3 3 0 0 0 6 0v-1a10 10 0 1 0-4 8' }],
])

const logoOf = (key: string): MarkGlyph => ownValue(PLATFORM_GLYPHS, key) ?? AtSignGlyph

const COLORS = {
  github: INK,
  gitlab: '#FC6D26',
  stackoverflow: '#F58025',
  huggingface: '#FFD21E',
  kaggle: '#20BEFF',
  devto: INK,
  hashnode: '#2962FF',
  medium: INK,
  substack: '#FF6719',
  patreon: INK,
  behance: '#1769FF',
  dribbble: '#EA4C89',
  producthunt: '#DA552F',
  keybase: '#33A0FF',
  mastodon: '#6364FF',
  bluesky: '#0085FF',
  twitch: '#9146FF',
  soundcloud: '#FF5500',
  bandcamp: '#408294',
  kofi: '#FF5E5B',
}

/** Drawn as a logo in the platform's colour. */
export const PLATFORM_MARKS: Readonly<Record<string, PlatformMark>> = Object.fromEntries(
  Object.entries(COLORS).map(([key, color]) => [key, { glyph: logoOf(key), color }]),
)

const tile = (key: string, color: string): PlatformTile => ({ glyph: logoOf(key), tile: color })

/** Drawn on a tile of the platform's colour. */
export const PLATFORM_TILES: Readonly<Record<string, PlatformTile>> = {
  instagram: tile('instagram', 'linear-gradient(45deg,#f09433,#e6683c,#dc2743,#cc2366,#bc1888)'),
  facebook: tile('facebook', '#1877F2'),
  x: tile('x', INK),
  twitter: tile('x', INK),
  tiktok: tile('tiktok', INK),
  youtube: tile('youtube', '#FF0000'),
  linkedin: tile('linkedin', '#0A66C2'),
  pinterest: tile('pinterest', '#E60023'),
  yelp: { glyph: StarGlyph, tile: '#D32323' },
  google_business_profile: tile('google_business_profile', '#4285F4'),
  threads: { glyph: AtSignGlyph, tile: INK },
  reddit: tile('reddit', '#FF4500'),
  snapchat: { ...tile('snapchat', '#FFFC00'), glyphColor: '#000000' },
  mastodon: tile('mastodon', COLORS.mastodon),
  twitch: tile('twitch', COLORS.twitch),
}

const WEBSITE = 'website'

export const isKnownPlatform = (key: unknown): key is string =>
  typeof key === 'string' &&
  (key === WEBSITE || Object.hasOwn(PLATFORM_MARKS, key) || Object.hasOwn(PLATFORM_TILES, key))

interface PlatformMarkProps {
  platform: string
  /** In pixels. */
  size?: number
  title?: string
  className?: string
}

function tileColors(color: string | undefined, glyphColor = 'white'): CSSProperties {
  if (!color) return { backgroundColor: 'hsl(var(--muted))', color: 'hsl(var(--muted-foreground))' }
  if (color === INK) return { backgroundColor: 'hsl(var(--foreground))', color: 'hsl(var(--background))' }
  return { [color.includes('gradient(') ? 'backgroundImage' : 'backgroundColor']: color, color: glyphColor }
}

export function PlatformMarkTile({ platform, size = 28, title, className }: PlatformMarkProps) {
  const own = ownValue(PLATFORM_TILES, platform)
  const raw = ownValue(PLATFORM_MARKS, platform)
  const Glyph = own?.glyph ?? raw?.glyph ?? (platform === WEBSITE ? GlobeGlyph : AtSignGlyph)
  return (
    <span
      data-platform-mark={platform}
      data-platform-look="tile"
      title={title}
      style={{ width: size, height: size, ...tileColors(own?.tile ?? raw?.color, own?.glyphColor) }}
      className={cn('inline-flex shrink-0 items-center justify-center rounded-[22%] shadow-xs', className)}
    >
      <span aria-hidden className="flex">
        <Glyph size={size * 0.55} />
      </span>
    </span>
  )
}

export function PlatformMarkRaw({ platform, size = 20, title, className }: PlatformMarkProps) {
  const mark = ownValue(PLATFORM_MARKS, platform)
  if (!mark) return <PlatformMarkTile platform={platform} size={size} title={title} className={className} />
  const { glyph: Glyph, color } = mark
  return (
    <span
      data-platform-mark={platform}
      data-platform-look="raw"
      title={title}
      style={{ color: color === INK ? 'hsl(var(--foreground))' : color }}
      className="inline-flex shrink-0"
    >
      <span aria-hidden className="flex">
        <Glyph size={size} className={className} />
      </span>
    </span>
  )
}
