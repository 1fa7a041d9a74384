import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { type RefObject, useLayoutEffect, useState } from 'react'
import { useBlockMenuDrawn } from './contexts'
import { blockMenuScopeAround, collectBlockMenuRows, subscribeBlockMenuRows, tellRowsChanged } from './rows'
import { isClaimedScope } from './scope'

type Finding = 'shown' | 'claimed'

/** Whether the header is the one that offers the menu of its block. Nothing while that may still change. */
function lookAround(header: Element, wasShown: boolean): Finding | undefined {
  const scope = blockMenuScopeAround(header)
  if (!scope) return undefined
  if (isClaimedScope(scope)) return 'claimed'
  if (wasShown) return 'shown'
  // There may be hundreds of blocks, so the rows are asked for first: without any, nothing has to be searched.
  const isOffered = collectBlockMenuRows(header).length > 0 && scope.querySelector('[data-block-header]') === header
  return isOffered ? 'shown' : undefined
}

/**
 * Whether the header shows the button of the block menu. Once it does, the button stays, also while the rows come and
 * go with views that load.
 */
function useBlockMenuButtonShown(ref: RefObject<Element | null>, mayShow: boolean): boolean {
  const [finding, setFinding] = useState<Finding>()
  useLayoutEffect(() => {
    if (!mayShow || finding === 'claimed') return
    const header = ref.current
    if (!header) return
    // Several rows can be added before the state is drawn.
    let latest: Finding | undefined = finding
    const look = () => {
      latest = lookAround(header, latest === 'shown') ?? latest
      setFinding(latest)
    }
    look()
    const scope = blockMenuScopeAround(header)
    const stop = subscribeBlockMenuRows(look, header)
    return () => {
      stop()
      // The name above a view goes once the view has a header, which is the first in the block only then.
      queueMicrotask(() => {
        if (scope?.isConnected && !header.isConnected) tellRowsChanged(scope)
      })
    }
  }, [ref, mayShow, finding])
  return mayShow && finding === 'shown'
}

export function useHeaderShowsBlockMenu(header: RefObject<Element | null>): boolean {
  const isUnified = useUnifiedBlocks()
  const isDrawnElsewhere = useBlockMenuDrawn()
  return useBlockMenuButtonShown(header, isUnified && !isDrawnElsewhere)
}
