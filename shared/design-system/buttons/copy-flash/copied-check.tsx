import { cn } from '@quendal/design-system/cn'
import { MOTION_COPIED_CHECK } from '@quendal/design-system/layers/motion'
import { CheckGlyph } from '@quendal/icons/glyphs'

/** The check of a copy. A repeated copy changes both what is shown and what is said, so that it is noticed. */
export function CopiedCheck({ copies, className }: { copies: number; className?: string }) {
  const odd = copies % 2 === 1
  return (
    <>
      <CheckGlyph
        key={copies}
        data-copied-check=""
        className={cn(
          MOTION_COPIED_CHECK,
          'ring-current motion-reduce:rounded-full',
          odd ? 'motion-reduce:ring-1' : 'motion-reduce:ring-2',
          className,
        )}
      />
      <span role="status" aria-live="polite" data-copied-announce="" className="sr-only">
        {odd ? 'Copied' : 'Copied.'}
      </span>
    </>
  )
}
