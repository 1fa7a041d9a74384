import { HostBoundary } from '@quendal/design-system/host-boundary'
import type { ReactNode } from 'react'

const Drawn = ({ draw }: { draw(): ReactNode }) => draw()

/** What a host draws for a card. When it throws, its place stays empty, and the card can still be answered. */
export function HostPart({ what, draw }: { what: string; draw(): ReactNode }) {
  return (
    <HostBoundary what={what}>
      <Drawn draw={draw} />
    </HostBoundary>
  )
}
