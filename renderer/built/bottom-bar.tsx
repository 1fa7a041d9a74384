import type { ReactNode } from 'react'

/** Says something about the page along its bottom edge. */
export function BottomBar({ children }: { children: ReactNode }) {
  return (
    <div
      role="status"
      className="fixed inset-x-0 bottom-0 flex min-h-row items-center justify-center gap-3 border-t bg-window px-4 py-2"
    >
      {children}
    </div>
  )
}
