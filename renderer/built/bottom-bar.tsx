import type { ReactNode } from 'react'
import { AtBottomEdge } from './bottom-edge'

export const Bar = ({ children }: { children: ReactNode }) => (
  <div
    role="status"
    className="pointer-events-auto flex min-h-row items-center justify-center gap-3 border-t bg-window px-4 py-2"
  >
    {children}
  </div>
)

/** Says something about the page along its bottom edge. */
export const BottomBar = ({ children }: { children: ReactNode }) => (
  <AtBottomEdge>
    <Bar>{children}</Bar>
  </AtBottomEdge>
)
