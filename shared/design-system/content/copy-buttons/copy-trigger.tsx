import type { DataAttributes } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/button'
import { BrivelGlyph } from '@quendal/icons/glyphs'
import { TapTargetButton, TapTargetButtonTransparent } from '@quendal/tap-target/buttons/looks'
import type { AriaAttributes } from 'react'
import type { useCopyEngagement } from './engagement'
import type { CopyControlsSettings } from './settings'

const COMPACT_SIZES = ['xs', 'toolbar']

type TriggerFace = Pick<CopyControlsSettings, 'size' | 'label' | 'triggerVariant' | 'disabled'>

type TriggerMarks = DataAttributes &
  Pick<AriaAttributes, 'aria-haspopup' | 'aria-expanded'> &
  Partial<ReturnType<typeof useCopyEngagement>['handlers']>

/** The button of copy controls. It is an element and no component, so that a menu can take it for its trigger. */
export function copyTrigger({ size, label, triggerVariant, disabled }: TriggerFace, marks?: TriggerMarks) {
  const name = `Copy, transform or export ${label}`
  const glyph = <BrivelGlyph className="size-[1.125rem]" />
  if (triggerVariant === 'outline') {
    return (
      <Button
        type="button"
        variant="outline"
        size="icon-sm"
        aria-label={name}
        data-brivel-trigger="outline"
        disabled={disabled}
        {...marks}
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
      tone={isGlass ? undefined : 'muted'}
      ariaLabel={name}
      tooltip={false}
      data-brivel-trigger={isGlass ? 'glass' : 'transparent'}
      data-brivel-size={size && COMPACT_SIZES.includes(size) ? 'compact' : 'default'}
      disabled={disabled}
      {...marks}
    />
  )
}
