import { knownWord, type Word } from '@quendal/design-system/attributes'

const LOOKS = { full: true, compact: true, glass: true }

export type ComposerLook = Word<keyof typeof LOOKS>

/** The card around a message and its buttons. What lies in it may ask for the group "composer". */
export const composerFrameClass = (look?: ComposerLook): string =>
  `group/composer orvek-composer orvek-composer-${knownWord(LOOKS, look) ?? 'full'}`

export const COMPOSER_BAR_CLASS = 'flex items-center justify-between gap-1.5'
export const COMPOSER_TRAIL_CLASS = 'flex shrink-0 items-center gap-1.5'
export const COMPOSER_SEND_CELL_CLASS = 'flex min-w-[34px] shrink-0 items-center justify-center'

/** How high an enlarged message is in a viewport of that height, in pixels. */
export const composerExpandedMaxHeight = (viewportHeight: number): number =>
  Math.max(Math.floor(viewportHeight * 0.6) - 80, 200)
