/*
 * Draws one button that opens full screen or closes it, by the state of the frame around, and
 * claims the closing while it offers it.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { MaximizeGlyph, XGlyph } from '@quendal/icons/glyphs'
import { useKindFullScreen, useKindFullScreenCloseClaim } from './state'

/** For a view's header row, where it stands last. It draws nothing where full screen isn't possible. */
export function KindFullScreenButton({ className }: { className?: string }) {
  const { available, active, headerCloses, open, close } = useKindFullScreen()
  const closes = active && headerCloses
  // A hook has to stand before the return below. The claim makes the overlay drop its floating
  // button, so the two don't show together.
  useKindFullScreenCloseClaim(available && closes)
  if (!available || (active && !closes)) return null
  const label = closes ? 'Exit full screen' : 'Full screen'
  return (
    <span
      {...{ [closes ? 'data-kind-full-screen-close' : 'data-kind-full-screen-button']: '' }}
      className={cn('order-[9999] inline-flex', className)}
    >
      <Button
        variant="quiet"
        icon={closes ? <XGlyph /> : <MaximizeGlyph />}
        aria-label={label}
        title={label}
        onClick={closes ? close : open}
      />
    </span>
  )
}
