import { useCopyFlash } from '@quendal/design-system/copy-flash'
import { CheckGlyph, CopyGlyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { BlockHeaderButton } from '../blocks/header/block-header-button'

/** Copies what a block was written as. */
export function CopySourceButton({ source }: { source?: string | null }) {
  const { copied, flash } = useCopyFlash()
  const text = source?.trim()
  if (!text) return null
  return (
    <BlockHeaderButton
      label={copied ? 'Copied' : 'Copy source'}
      icon={copied ? <CheckGlyph /> : <CopyGlyph />}
      onClick={async () => {
        if (await copyWithNotice(text)) flash()
      }}
    />
  )
}
