/*
 * Draws a button that copies a block's source text, trimmed at both ends, or nothing when that
 * text is missing or blank.
 */
import { Button } from '@quendal/design-system/control-button'
import { useCopyFlash } from '@quendal/design-system/copy-flash'
import { CheckGlyph, CopyGlyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'

/** Copies what a block was written as. */
export function CopySourceButton({ source }: { source?: string | null }) {
  const { copied, flash } = useCopyFlash()
  const text = source?.trim()
  if (!text) return null
  const label = copied ? 'Copied' : 'Copy source'
  return (
    <Button
      variant="quiet"
      icon={copied ? <CheckGlyph /> : <CopyGlyph />}
      aria-label={label}
      title={label}
      onClick={async () => {
        // The copied mark shows only after the copy has reported success.
        if (await copyWithNotice(text)) flash()
      }}
    />
  )
}
