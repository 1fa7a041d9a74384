import { useContentIrRender } from '@quendal/content-ir/components'
import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'

const WORDS = 'Still arriving'

/** Marks a view whose value isn't whole yet. */
export function StillArriving({ arriving = true, children }: { arriving?: boolean; children?: ReactNode }) {
  const { renderShimmer } = useContentIrRender()
  return (
    <div aria-busy={arriving || undefined} className={cn('min-w-0', arriving && 'relative')}>
      {children}
      {arriving && (
        <span className="pointer-events-none absolute end-1 top-1 rounded-md bg-background/80 px-1.5 text-footnote text-label-secondary">
          {renderShimmer ? renderShimmer(WORDS) : WORDS}
        </span>
      )}
    </div>
  )
}
