import { isHostLoaderSettled } from '@quendal/rich-content/host'
import { KindStandIn, standInKindOf } from '@quendal/rich-content/stand-in'
import type { ReactNode } from 'react'

/** What a value of a kind shows where nothing draws that kind; nothing for a value without a kind. */
export function renderKindFloor(value: unknown, explicitKind?: string | null): ReactNode {
  const kind = standInKindOf(value, explicitKind)
  return kind && isHostLoaderSettled() ? <KindStandIn kind={kind} value={value} /> : null
}
