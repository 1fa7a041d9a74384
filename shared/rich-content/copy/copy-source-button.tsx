import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { CopyGlyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { BlockHeaderButton } from '../blocks/header/block-header-button'

interface CopySourceButtonProps {
  readonly source?: string | null
  /** Says in a notice, too, that it has copied. */
  readonly notifies?: boolean
}

/** Copies what a block was written as. */
export function CopySourceButton({ source, notifies = false }: CopySourceButtonProps) {
  const { copied, copies, flash } = useCopyFlash()
  const text = source?.trim()
  if (!text) return null
  return (
    <BlockHeaderButton
      label={copied ? 'Copied' : 'Copy source'}
      icon={copied ? <CopiedCheck copies={copies} className="text-success-ink" /> : <CopyGlyph />}
      onClick={async () => {
        if (await copyWithNotice(text, notifies ? 'Text copied to clipboard!' : undefined)) flash()
      }}
    />
  )
}
