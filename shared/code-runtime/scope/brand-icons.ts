import { ownValue } from '@quendal/kit/own-value'
import type { ScopeModule } from './provided-modules'

/** Stored code names the marks of brands, which the icon set no longer has. A plain icon stands for each. */
const BRAND_ICON_SUBSTITUTES: Readonly<Record<string, string>> = {
  Linkedin: 'Briefcase',
  Twitter: 'MessageCircle',
  Facebook: 'ThumbsUp',
  Instagram: 'Camera',
  Youtube: 'Play',
  Twitch: 'Video',
  Github: 'GitBranch',
  Gitlab: 'GitBranch',
  Slack: 'Hash',
  Chrome: 'Globe',
  Figma: 'Palette',
  Framer: 'Layout',
  Dribbble: 'Palette',
  Codepen: 'Code',
  Codesandbox: 'Box',
  Trello: 'Layout',
  Pocket: 'Bookmark',
  RailSymbol: 'Route',
}

export function withBrandIcons(iconSet: ScopeModule): ScopeModule {
  const substitutes = Object.entries(BRAND_ICON_SUBSTITUTES).map(([brand, icon]) => [brand, ownValue(iconSet, icon)])
  return { ...Object.fromEntries(substitutes), ...iconSet }
}
