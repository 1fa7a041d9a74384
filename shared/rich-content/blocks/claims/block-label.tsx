import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useCallback, useLayoutEffect, useMemo, useState } from 'react'
import { useBlockTypeLabel } from '../header/type-label'
import { type Claims, useClaim, useClaims } from './claims'

interface BlockLabel extends Claims {
  readonly label: string
  /** Stays true when all claimants have gone: those that load anew claim again. */
  readonly everClaimed: boolean
  /** The first layout pass is over, so whoever claims has claimed. */
  readonly ready: boolean
}

const BlockLabelContext = sharedContext<BlockLabel | null>('@quendal/rich-content/block-label', null)

/** Around a block's views: the first header among them says what type of block it is. */
function BlockLabelProvider({ label, children }: { label: string; children?: ReactNode }) {
  const { owner, claim: claimNow } = useClaims()
  const [everClaimed, setEverClaimed] = useState(false)
  const [ready, setReady] = useState(false)
  useLayoutEffect(() => setReady(true), [])
  const claim = useCallback(
    (claimant: number) => {
      setEverClaimed(true)
      return claimNow(claimant)
    },
    [claimNow],
  )
  const record = useMemo(() => ({ label, owner, everClaimed, ready, claim }), [label, owner, everClaimed, ready, claim])
  return <BlockLabelContext value={record}>{children}</BlockLabelContext>
}

export const BlockKindLabelProvider = ({
  kind,
  children,
}: {
  kind: string | null | undefined
  children?: ReactNode
}) => <BlockLabelProvider label={useBlockTypeLabel(kind)}>{children}</BlockLabelProvider>

/** The type of the block around in words, for the one view that says it. */
export function useBlockLabel(): string | undefined {
  const record = use(BlockLabelContext)
  return useClaim(record) ? record?.label : undefined
}

/** Whether a header inside says the type, or may be about to. Whoever would say it in its place asks first. */
export function useBlockLabelPending(): boolean {
  const record = use(BlockLabelContext)
  return record !== null && (record.owner !== undefined || record.everClaimed || !record.ready)
}
