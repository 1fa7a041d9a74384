import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useEffectEvent, useLayoutEffect, useMemo } from 'react'
import { type Claims, useClaim, useClaims } from './claims'

export interface BlockActions {
  readonly actions: ReactNode
  /** The embedding shows the block as selected. */
  readonly selected: boolean
}

interface BlockHost extends Claims {
  readonly selected: boolean
  renderActions(): ReactNode
}

const BlockHostContext = sharedContext<BlockHost | null>('@quendal/rich-content/block-host', null)

export interface BlockHostProviderProps {
  renderActions(): ReactNode
  selected?: boolean
  /** Told whether a view inside shows the actions. */
  onClaimedChange?(isClaimed: boolean): void
  children?: ReactNode
}

/** Around a block's views: one of them shows what the embedding offers for the block. */
export function BlockHostProvider(props: BlockHostProviderProps) {
  const { renderActions, selected = false, onClaimedChange, children } = props
  const { owner, claim } = useClaims()
  const tell = useEffectEvent((isClaimed: boolean) => void onClaimedChange?.(isClaimed))
  useLayoutEffect(() => tell(owner !== undefined), [owner])
  const host = useMemo(() => ({ renderActions, selected, owner, claim }), [renderActions, selected, owner, claim])
  return <BlockHostContext value={host}>{children}</BlockHostContext>
}

const NONE: BlockActions = { actions: null, selected: false }

/** What the embedding offers for the block around, for the one view that shows it. The others are given nothing. */
export function useBlockActions(isClaiming = true): BlockActions {
  const host = use(BlockHostContext)
  const isOwner = useClaim(host, isClaiming)
  return host && isOwner ? { actions: host.renderActions(), selected: host.selected } : NONE
}
