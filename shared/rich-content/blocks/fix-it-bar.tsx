import { sharedContext } from '@quendal/kit/shared-context'
import { useAdminDebugMode } from '@quendal/rich-content/blocks/app-bindings/people'
import { type ReactNode, use, useCallback, useLayoutEffect, useMemo, useState } from 'react'
import { useClaimant } from './claims/claims'

interface FixItBar {
  /** Somebody further out shows the bar. */
  readonly isHeld: boolean
  readonly owner: number | undefined
  claim(claimant: number): void
}

const FixItBarContext = sharedContext<FixItBar | null>('@quendal/rich-content/fix-it-bar', null)

/**
 * Around the views of one value: the first of them shows the bar that mends a broken kind, and nobody after it. With
 * `held` the embedding shows that bar itself.
 */
export function FixItBarScope({ held = false, children }: { held?: boolean; children?: ReactNode }) {
  const [owner, setOwner] = useState<number>()
  // Of the views that claim the bar together, the one that was drawn first gets it. No other view does, even when that
  // one has gone.
  const claim = useCallback((claimant: number) => setOwner((before) => Math.min(before ?? claimant, claimant)), [])
  const bar = useMemo(() => ({ isHeld: held, owner, claim }), [held, owner, claim])
  return <FixItBarContext value={bar}>{children}</FixItBarContext>
}

export function useOwnsFixItBar(): boolean {
  const bar = use(FixItBarContext)
  const claimant = useClaimant()
  const claim = bar?.claim
  // Not while drawing: React may throw the draw away, and nobody would have the bar.
  useLayoutEffect(() => claim?.(claimant), [claim, claimant])
  return !bar || (!bar.isHeld && bar.owner === claimant)
}

const useFixItBarHeld = (): boolean => use(FixItBarContext)?.isHeld === true

/** Whether a value hides the ways to its source, since the bar further out has them. */
export function useFixItBarHeldAbove(): boolean {
  const isHeld = useFixItBarHeld()
  return !useAdminDebugMode() && isHeld
}
