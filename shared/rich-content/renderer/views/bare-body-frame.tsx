import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'
import { useBlockActions } from '../../blocks/claims/block-actions'
import { BlockHeaderRow } from '../../blocks/header/block-header-row'

interface BareBodyFrameProps {
  title?: ReactNode
  /** The view's Controls, or other buttons. */
  controls?: ReactNode
  fullScreen?: ReactNode
  className?: string
  children?: ReactNode
}

/** An artifact's body without a box, under the header that all blocks have. */
export function BareBodyFrame({ title, controls, fullScreen, className, children }: BareBodyFrameProps) {
  const { actions, selected } = useBlockActions()
  return (
    <div data-selected={selected ? '' : undefined} className={cn('w-full', className)}>
      <BlockHeaderRow title={title} actions={controls} hostActions={actions} fullScreen={fullScreen} />
      <div className="relative mt-2">{children}</div>
    </div>
  )
}
