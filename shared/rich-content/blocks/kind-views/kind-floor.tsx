import { getRegisteredKindView } from '@quendal/content-ir/registry'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { KindStandIn, standInKindOf } from '@quendal/rich-content/blocks/kind-stand-in'
import { isHostLoaderSettled } from '@quendal/rich-content/host'
import { kindRegistry } from '@quendal/rich-content/kinds/registries'
import { useKindVersion } from '@quendal/rich-content/kinds/registries/use-kind-version'
import type { ReactNode } from 'react'
import { KindViewFrame } from './kind-view-frame'

/** A value in the view that the page has for its kind, or a card where nothing draws that kind; nothing while that is open. */
export function renderKindFloor(value: unknown, explicitKind?: string | null): ReactNode {
  const kind = standInKindOf(value, explicitKind)
  if (!kind) return null
  const View = getRegisteredKindView(kind)
  if (View && isPlainRecord(value)) return <KindViewFrame View={View} kind={kind} value={value} />
  if (!isHostLoaderSettled() || kindRegistry.isRenderableKind(kind)) return null
  // A registry without states knows no kinds at all.
  return kindRegistry.schemaState?.(kind) === 'pending' ? null : <KindStandIn kind={kind} value={value} />
}

/** The same, and drawn again when more is known of the kind. */
export function useKindFloor(value: unknown, explicitKind?: string | null): ReactNode {
  useKindVersion(standInKindOf(value, explicitKind))
  return renderKindFloor(value, explicitKind)
}
