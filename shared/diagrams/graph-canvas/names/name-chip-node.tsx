import type { ReactNode } from 'react'

export interface NameChipNodeProps {
  readonly id: string
  readonly name: string
  /** Stays mounted under the chip, since its handles and controls keep working. */
  readonly card: ReactNode
  readonly width?: number | undefined
  readonly height?: number | undefined
  readonly selected?: boolean | undefined
}

/** A box shown by its name. */
export function NameChipNode({ card }: NameChipNodeProps) {
  return card
}
