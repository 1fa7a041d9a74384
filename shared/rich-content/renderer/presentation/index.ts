import type { BlockMenuOptions } from '@quendal/rich-content/contexts/block-menu-options'
import { kindRegistry } from '@quendal/rich-content/kinds/registries'
import { useKindVersion } from '@quendal/rich-content/kinds/registries/use-kind-version'
import { useMemo } from 'react'
import { fixedTypeEntry, KIND_DEFAULT, kindEntry } from './table'

/** How a block's header, menu and full screen are. */
type BlockPresentation = BlockMenuOptions

/** What the kind's definition says goes before the table that comes with the page. */
const kindPresentation = (kind: string): BlockPresentation => ({
  ...KIND_DEFAULT,
  ...kindEntry(kind),
  // A page without kinds has a registry without presentations.
  ...kindRegistry.getDeclaredPresentation?.(kind),
})

/** Nothing for a block that is neither a kind nor of a type with a presentation of its own. */
export const blockPresentation = (blockType: string, kind?: string | null): BlockPresentation | undefined =>
  kind ? kindPresentation(kind) : fixedTypeEntry(blockType)

/** The same, as it is now: a kind's presentation is read when it is first asked for. */
export function useBlockPresentation(blockType: string, kind?: string | null): BlockPresentation | undefined {
  const version = useKindVersion(kind)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the version tells that more is known of the kind.
  return useMemo(() => blockPresentation(blockType, kind), [blockType, kind, version])
}
