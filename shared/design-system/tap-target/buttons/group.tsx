/*
 * Draws one shared backdrop behind a row of tap buttons. The group settles its surface once and
 * hands it to both the capsule and `data-surface`, so that the two agree.
 */
import { clsx } from 'clsx'
import type { ReactNode } from 'react'
import { type TapSurfaceKind, useTapSurface } from './surface'

export function GroupCapsule({ surface }: { surface: TapSurfaceKind }) {
  return (
    <div
      className={clsx(
        'orvek-tap-group-capsule',
        surface === 'solid' ? 'orvek-tap-group-capsule-solid' : 'orvek-glass-thin-border',
      )}
    />
  )
}

export interface TapTargetButtonGroupProps {
  surface?: TapSurfaceKind
  className?: string
  children?: ReactNode
}

/** One capsule behind several `TapTargetButtonForGroup`. */
export function TapTargetButtonGroup({ surface: explicit, className, children }: TapTargetButtonGroupProps) {
  // A surface given as a prop wins over the region's. It is not put into the context, so the
  // buttons inside still read the region's own.
  const surface = useTapSurface(explicit)
  return (
    <div className={clsx('orvek-tap-group', className)} data-surface={surface}>
      <GroupCapsule surface={surface} />
      <div className="orvek-tap-group-row">{children}</div>
    </div>
  )
}
