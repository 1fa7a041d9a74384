import type { ReactNode } from 'react'

export interface DockItem {
  readonly href: string
  /** Differs from those of the others. */
  readonly label: string
  readonly icon: ReactNode
}
