import { globalSlot } from '@quendal/kit/global-slot'
import { useCallback, useLayoutEffect, useState } from 'react'

const lastClaimant = () => globalSlot('quendal.rich-content.last-claimant', () => ({ number: 0 }))

type Release = () => void

/** What several views of one block could show, and one of them does. */
export interface Claims {
  /** Of the views that claim now, the one that was drawn first. */
  readonly owner: number | undefined
  claim(claimant: number): Release
}

export function useClaims(): Claims {
  const [claimants, setClaimants] = useState<readonly number[]>([])
  const claim = useCallback((claimant: number) => {
    setClaimants((others) => [...others, claimant])
    return () => setClaimants((others) => others.filter((other) => other !== claimant))
  }, [])
  return { owner: claimants.length > 0 ? Math.min(...claimants) : undefined, claim }
}

/** A number of the caller's own. Who is drawn earlier has a lower one. */
export function useClaimant(): number {
  const [claimant] = useState(() => {
    const last = lastClaimant()
    last.number += 1
    return last.number
  })
  return claimant
}

/** Whether the caller is the one that shows it. */
export function useClaim(claims: Claims | null, isClaiming = true): boolean {
  const claimant = useClaimant()
  const claim = claims?.claim
  useLayoutEffect(() => (isClaiming ? claim?.(claimant) : undefined), [claim, claimant, isClaiming])
  return isClaiming && claims?.owner === claimant
}
