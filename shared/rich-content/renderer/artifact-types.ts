import { type ArtifactTypeDef, resolveArtifactDef } from '@quendal/rich-content/artifacts/types'
import { hasArtifactRenderer } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { FIXED_TYPE_OF_BLOCK } from './presentation/table'

/** The artifact that blocks of the type are, where the page draws such artifacts. */
export function drawnArtifactDef(blockType: string): ArtifactTypeDef | undefined {
  const def = blockType === 'artifact' ? undefined : resolveArtifactDef(blockType)
  return def && hasArtifactRenderer(def.canvasType) ? def : undefined
}

/** The same for a block of the type "artifact", by the name that it gives to what it holds. */
export function drawnArtifactNamed(name: string): ArtifactTypeDef | undefined {
  const def = FIXED_TYPE_OF_BLOCK.get(name)
  return def && hasArtifactRenderer(def.canvasType) ? def : undefined
}
