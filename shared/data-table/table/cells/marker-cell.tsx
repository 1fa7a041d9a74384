/*
 * Shows a yes or no as a star or a pin that can only be read. The value picks both the colour and
 * the words, and the words reach a screen reader through the outer span, as the glyph itself is
 * hidden from it.
 */
import type { ColumnMarker } from '@quendal/data-table/rules/columns/markers'
import { cn } from '@quendal/design-system/cn'
import { PinGlyph, StarGlyph } from '@quendal/icons/glyphs'

const WORDS = { favorite: ['Favorite', 'Not favorite'], pinned: ['Pinned', 'Not pinned'] } as const

/** The mark of a favourite, or of a pinned row. */
export function MarkerCell({ marker, value }: { marker: ColumnMarker; value: boolean }) {
  // The first word of a pair stands for true.
  const label = WORDS[marker][value ? 0 : 1]
  const Glyph = marker === 'favorite' ? StarGlyph : PinGlyph
  return (
    <span role="img" aria-label={label} title={label} className="inline-grid size-5 place-items-center align-middle">
      <Glyph aria-hidden className={cn('size-4', value ? 'fill-warning text-warning' : 'text-muted-foreground/60')} />
    </span>
  )
}
