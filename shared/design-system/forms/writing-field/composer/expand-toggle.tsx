/*
 * Draws the corner button that enlarges or collapses the text. The parent holds the state; a press
 * only reports through onToggle.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Maximize2Glyph, Minimize2Glyph } from '@quendal/icons/glyphs'

export interface ComposerExpandToggleProps {
  expanded: boolean
  onToggle(): void
  /** Right in the corner. */
  flush?: boolean
}

export function ComposerExpandToggle({ expanded, onToggle, flush = true }: ComposerExpandToggleProps) {
  // Names what a press will do, not the present state, and serves as both title and label.
  const name = expanded ? 'Collapse input' : 'Expand input'
  return (
    <Button
      variant="quiet"
      icon={expanded ? <Minimize2Glyph /> : <Maximize2Glyph />}
      title={name}
      aria-label={name}
      data-composer-expand=""
      className={cn('absolute z-1', flush ? 'end-0 top-0' : 'end-1 top-1 hover:opacity-100')}
      onClick={() => onToggle()}
    />
  )
}
