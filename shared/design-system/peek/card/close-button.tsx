/*
 * Draws the quiet X button of a card header, and calls onClose without handing it the click event.
 */
import { Button } from '@quendal/design-system/control-button'
import { XGlyph } from '@quendal/icons/glyphs'

export function PeekCloseButton({ onClose }: { onClose(): void }) {
  return (
    <Button
      variant="quiet"
      className="orvek-peek-door"
      aria-label="Close"
      title="Close"
      icon={<XGlyph />}
      onClick={() => onClose()}
    />
  )
}
