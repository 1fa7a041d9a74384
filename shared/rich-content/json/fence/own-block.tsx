import type { DataAttributes } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import type { ReactNode } from 'react'

interface OwnBlockProps extends DataAttributes {
  className?: string
  children: ReactNode
}

/** Around a JSON block: presses in it are not meant for the message that it stands in. */
export const OwnBlock = ({ className, children, ...attributes }: OwnBlockProps) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it offers nothing to press itself.
  // biome-ignore lint/a11y/useKeyWithClickEvents: the same.
  <div
    data-content-renderer="JsonBlock"
    {...attributes}
    // In running text the engine leaves out the lowest line around what scrolls, unless that is positioned.
    className={cn('relative min-w-0', className)}
    onClick={stopPropagation}
    onDoubleClick={stopPropagation}
    onMouseDown={stopPropagation}
    onMouseUp={stopPropagation}
  >
    {children}
  </div>
)
