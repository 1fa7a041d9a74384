import { sharedContext } from '@quendal/kit/shared-context'
import { type ComponentType, type ReactNode, useCallback, useLayoutEffect, useMemo, useState } from 'react'

/** A view inside that has Controls of its own claims the place until the returned function is called. */
export const ControlsOwnershipContext = sharedContext<{ claim(): () => void } | null>(
  '@quendal/rich-content/controls-ownership',
  null,
)

/**
 * Whether a view inside the provider shows the Controls, so that the caller doesn't. It is also true before the first
 * layout pass, since views claim only then, and stays true when the claiming view goes: it may only be loading anew.
 */
export function useControlsOwnership(): {
  readonly owned: boolean
  readonly Provider: ComponentType<{ children?: ReactNode }>
} {
  const [isReady, setReady] = useState(false)
  const [wasClaimed, setClaimed] = useState(false)
  useLayoutEffect(() => setReady(true), [])
  const claim = useCallback(() => {
    setClaimed(true)
    return () => {}
  }, [])
  const Provider = useMemo(() => {
    const ownership = { claim }
    return ({ children }: { children?: ReactNode }) => (
      <ControlsOwnershipContext value={ownership}>{children}</ControlsOwnershipContext>
    )
  }, [claim])
  return { owned: !isReady || wasClaimed, Provider }
}
