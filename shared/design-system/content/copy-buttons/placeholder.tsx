import { Button } from '@quendal/design-system/button'
import { PortalGlyph } from '@quendal/icons/glyphs'
import { TapTargetButton, TapTargetButtonTransparent } from '@quendal/tap-target/buttons/looks'
import type { useCopyEngagement } from './engagement'
import type { CopyControlsSettings } from './settings'

const COMPACT_SIZES = ['xs', 'toolbar']

/** Looks like the page's copy button, and costs a long list next to nothing. */
export function CopyPlaceholder({
  settings,
  handlers,
}: {
  settings: CopyControlsSettings
  handlers: ReturnType<typeof useCopyEngagement>['handlers']
}) {
  const { size, label, triggerVariant, disabled } = settings
  const trigger = {
    'aria-haspopup': 'dialog' as const,
    'aria-expanded': false,
    'data-state': 'closed',
    'data-orvek-copy-deferred': '',
    disabled,
    ...handlers,
  }
  const name = `Copy, transform or export ${label}`
  const glyph = <PortalGlyph className="size-[1.125rem]" />
  if (triggerVariant === 'outline') {
    return (
      <Button
        type="button"
        variant="outline"
        size="icon-sm"
        aria-label={name}
        data-brivel-trigger="outline"
        {...trigger}
      >
        {glyph}
      </Button>
    )
  }
  const isGlass = triggerVariant === 'glass'
  const TapButton = isGlass ? TapTargetButton : TapTargetButtonTransparent
  return (
    <TapButton
      icon={glyph}
      ariaLabel={name}
      tooltip={false}
      data-brivel-trigger={isGlass ? 'glass' : 'transparent'}
      data-brivel-size={size && COMPACT_SIZES.includes(size) ? 'compact' : 'default'}
      {...trigger}
    />
  )
}
