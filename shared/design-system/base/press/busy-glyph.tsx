import { LoaderCircleGlyph } from '@quendal/icons/glyphs'
import { cn } from '../cn'

export const MOTION_SPIN = 'orvek-spin'

export interface BusyGlyphProps {
  /** The classes of a size or a tone. */
  looks?: readonly (string | false | null | undefined)[]
  /** What is being waited for. Without it the glyph is hidden from assistive technology. */
  label?: string
  className?: string
}

export function BusyGlyph({ looks = [], label, className }: BusyGlyphProps) {
  return (
    <LoaderCircleGlyph
      data-slot="busy-spinner"
      className={cn('shrink-0', ...looks, MOTION_SPIN, className)}
      {...(label && { role: 'img', 'aria-label': label, 'aria-hidden': undefined })}
    />
  )
}
