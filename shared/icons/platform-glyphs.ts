import type { IconComponent } from './icon-component'
import { makeTreeIcon } from './marks/tree-icon'
import { PLATFORM_TREES } from './platform-trees.generated'

/** Further keys of a network. */
const ALIASES = { twitter: 'x', google_business_profile: 'google' }

const glyphs = new Map<string, IconComponent>(
  Object.entries(PLATFORM_TREES).map(([key, tree]) => [key, makeTreeIcon(`PlatformGlyph(${key})`, tree)]),
)
for (const [alias, key] of Object.entries(ALIASES)) glyphs.set(alias, glyphs.get(key) as IconComponent)

/** The logos of networks, by the key of the network. */
export const PLATFORM_GLYPHS: Readonly<Record<string, IconComponent>> = Object.fromEntries(glyphs)
