import { createLegacyBridge } from '@quendal/content-ir/legacy-bridge'
import type { KindDefinition } from '@quendal/content-ir/registry'
import { ARTIFACT_TYPE_DEFS } from './list'

const sameValue = (value: unknown) => value

/**
 * The kinds whose values are drawn as artifacts. A page that draws artifacts registers them. The schemas come from the
 * tables, as for all kinds.
 */
export const artifactKinds: readonly KindDefinition[] = ARTIFACT_TYPE_DEFS.flatMap((def) => {
  const { canvasType, standaloneAliases, kinds = [], placeholder, dataOfKind = sameValue } = def
  return kinds.map((kind) => ({
    kind,
    legacyBlockType: standaloneAliases[0] ?? canvasType,
    artifact: { canvasType },
    loadingComponent: placeholder,
    toLegacyServerData: createLegacyBridge(kind, dataOfKind, { provisional: true, anyForm: true }),
  }))
})
