import { CopyGlyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts'
import type { ReactNode } from 'react'
import { useBlockActions } from '../../../blocks/claims/block-actions'
import { KindFullScreenButton } from '../../../blocks/full-screen'
import { BlockHeaderRow } from '../../../blocks/header/block-header-row'
import { useBlockMenuRow } from '../../../blocks/menu/scope'

interface PlainFrameProps {
  /** Says what type of block it is. */
  title: string
  /** The block's text, to copy. */
  source: string
  streaming?: boolean
  children: ReactNode
}

/** A plain view under the header that all blocks have, where blocks have one. */
export function PlainFrame({ title, source, streaming, children }: PlainFrameProps) {
  const isUnified = useUnifiedBlocks()
  const { actions } = useBlockActions(isUnified)
  useBlockMenuRow(
    source.trim() !== '' && {
      id: 'copy',
      label: 'Copy block',
      icon: CopyGlyph,
      // The presentation of code leaves copying to the view, and this one has no other place for it.
      host: true,
      run: () => void copyWithNotice(source),
    },
  )
  if (!isUnified) return children
  return (
    <div className="my-3">
      <BlockHeaderRow title={title} streaming={streaming} hostActions={actions} fullScreen={<KindFullScreenButton />} />
      {children}
    </div>
  )
}
