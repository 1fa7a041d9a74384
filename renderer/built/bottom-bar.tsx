import type { ReactNode } from 'react'
import { AtBottomEdge } from './bottom-edge'

/** Says something about the page along its bottom edge. */
export function BottomBar({ children }: { children: ReactNode }) {
  return (
    <AtBottomEdge>
      <div
        role="status"
        className="pointer-events-auto flex min-h-row items-center justify-center gap-3 border-t bg-window px-4 py-2"
      >
        {children}
      </div>
    </AtBottomEdge>
  )
}
