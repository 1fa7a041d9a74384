import { XGlyph } from '@quendal/icons/glyphs'
import { Button } from '../../control-button'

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
