/*
 * Draws a record's picture and its small avatar, each with something to show when the image is
 * absent or fails to load. Both rely on one hook, whose result is either the image's attributes or
 * undefined.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import { type ReactNode, useState } from 'react'

const ASPECTS = { '4:3': 'aspect-4/3', '16:9': 'aspect-video', '1:1': 'aspect-square' }

/** The attributes of an image; nothing when there is no address, or the picture is missing. */
function useImage(src: string | undefined) {
  // Holds the address that failed, not a mere flag, so a new address is tried at once without a
  // reset.
  const [missing, setMissing] = useState<string>()
  return src && src !== missing
    ? ({ src, referrerPolicy: 'no-referrer', onError: () => setMissing(src) } as const)
    : undefined
}

export interface PeekMediaProps {
  alt: string
  /**
   * A missing or unlisted word falls back to 4:3.
   */
  aspect?: WordOf<typeof ASPECTS>
  src?: string
  /** What the app drew in the place of an image. */
  drawn?: ReactNode
}

export function PeekMedia({ alt, aspect, src, drawn }: PeekMediaProps) {
  const image = useImage(src)
  // What the app drew goes before the alternative text.
  const standIn = isGiven(drawn) ? drawn : <span className="orvek-peek-meta p-3 text-center">{alt}</span>
  return (
    <div
      data-orvek-peek-media=""
      className={cn(
        'relative flex w-full items-center justify-center overflow-hidden rounded-lg bg-fill-secondary',
        ownValue(ASPECTS, aspect) ?? ASPECTS['4:3'],
      )}
    >
      {image ? (
        <img {...image} alt={alt} loading="lazy" className="absolute inset-0 size-full object-cover" />
      ) : (
        standIn
      )}
    </div>
  )
}

/** As a reader sees it: an emoji may be many code points. */
function firstCharacter(text: string): string {
  // Segments are whole visible characters by default, so an astronaut emoji with a skin tone stays
  // in one piece. Blank text has no segment and gives an empty string.
  const [first] = new Intl.Segmenter().segment(text.trim())
  return first?.segment ?? ''
}

export function PeekAvatar({ initials = '', src }: { initials?: string; src?: string }) {
  const image = useImage(src)
  if (image) return <img {...image} alt="" className="size-4 rounded-full object-cover" />
  return (
    <span
      aria-hidden
      className="grid size-4 place-content-center overflow-hidden rounded-full bg-fill-tertiary font-semibold text-caption-2/none text-muted-foreground"
    >
      {firstCharacter(initials).toUpperCase()}
    </span>
  )
}
