import { HostBoundary } from '@quendal/design-system/host-boundary'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useEffectEvent, useLayoutEffect, useMemo } from 'react'
import { type Claims, useClaim, useClaims } from './claims'

interface BlockActions {
  readonly actions: ReactNode
  /** The embedding shows the block as selected. */
  readonly selected: boolean
}

interface BlockHost extends Claims {
  readonly selected: boolean
  renderActions(): ReactNode
}

const BlockHostContext = sharedContext<BlockHost | null>('@quendal/rich-content/block-host', null)

interface BlockHostProviderProps {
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

function Failed({ error }: { error: unknown }): never {
  throw error
}

/**
 * What throws here is left out. Else it would take the block's view along, and then the card in the view's place, which
 * has the actions too and would come and go without end.
 */
function drawActions(host: BlockHost): ReactNode {
  let actions: ReactNode
  try {
    actions = host.renderActions()
  } catch (error) {
    actions = <Failed error={error} />
  }
  return actions && <HostBoundary what="actions of a block">{actions}</HostBoundary>
}

const NONE: BlockActions = { actions: null, selected: false }

/** What the embedding offers for the block around, for the one view that shows it. The others are given nothing. */
export function useBlockActions(isClaiming = true): BlockActions {
  const host = use(BlockHostContext)
  const isOwner = useClaim(host, isClaiming)
  return host && isOwner ? { actions: drawActions(host), selected: host.selected } : NONE
}
