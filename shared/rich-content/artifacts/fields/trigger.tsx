import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { SlidersHorizontalGlyph } from '@quendal/icons/glyphs'
import type { ComponentProps } from 'react'
import type { BlockMenuRow } from '../../blocks/menu/rows'

/** The button of a block's Controls, whether it opens the panel, loads it, or is off. */
export const ControlsButton = (props: ButtonProps) => (
  <Button
    variant="quiet"
    icon={<SlidersHorizontalGlyph />}
    aria-label="Controls"
    title="Controls"
    data-block-controls-button=""
    {...props}
  />
)

/** Takes no room: the panel opens below it when a menu has the Controls instead of a button. */
export const ControlsAnchor = ({ inline, ...props }: ComponentProps<'span'> & { inline: boolean }) => (
  <span
    aria-hidden="true"
    data-block-controls-anchor=""
    className={inline ? 'inline-block size-0' : 'block h-0 w-full'}
    {...props}
  />
)

export const controlsMenuRow = (row: Pick<BlockMenuRow, 'run' | 'disabled' | 'reason'>): BlockMenuRow => ({
  id: 'controls',
  label: 'Controls',
  icon: SlidersHorizontalGlyph,
  ...row,
})
