import { sharedContext } from '@quendal/kit/shared-context'
import { use, useEffect } from 'react'
import { revealQueue } from './reveal-queue'

/** A frame that shows its content once nothing inside holds it. */
export interface HoldScope {
  hold(): () => void
}

export const HoldScopeContext = sharedContext<HoldScope | null>('@quendal/rich-content/hold-scope', null)

/** Stands where a part of a block is still loading, and keeps the blocks after it waiting. */
export function StagedTurnHold() {
  const scope = use(HoldScopeContext)
  useEffect(() => {
    const releases = [revealQueue.hold(), scope?.hold()]
    return () => {
      for (const release of releases) release?.()
    }
  }, [scope])
  return <span hidden aria-busy="true" data-staged-turn-hold="" />
}
