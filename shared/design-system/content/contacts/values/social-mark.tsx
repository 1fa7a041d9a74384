import type { Word } from '@quendal/design-system/attributes'
import { PLATFORM_GLYPHS } from '@quendal/icons/platform-glyphs'
import { ownValue } from '@quendal/kit/own-value'
import type { PlatformKey } from '../addresses'

export interface SocialMarkProps {
  platform: Word<PlatformKey>
  className?: string
}

/** The logo of a network, in the colour of the text. */
export function SocialMark({ platform, className }: SocialMarkProps) {
  const Mark = ownValue(PLATFORM_GLYPHS, platform)
  return Mark ? <Mark aria-hidden className={className} /> : null
}
