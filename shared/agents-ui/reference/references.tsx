import type { DirectiveItem } from '@quendal/content-ir/directives'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import type { ComponentType } from 'react'
import { referenceDisplayName } from '../host/references'

interface ReferencesProps {
  items: readonly DirectiveItem[]
  type: string
  Reference: ComponentType<{ item: DirectiveItem; type: string }>
}

/** Each reference by itself: one that the page around fails to draw shows its name. */
export const References = ({ items, type, Reference }: ReferencesProps) =>
  items.map((item, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the items of one directive never change places.
    <HostBoundary key={index} what={`reference to a ${type}`} part={item} fallback={referenceDisplayName(item, type)}>
      <Reference item={item} type={type} />
    </HostBoundary>
  ))
