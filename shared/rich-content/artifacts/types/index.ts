import { isTableKindSlug } from '@quendal/content-ir/kind-slugs'
import { ARTIFACT_TYPE_DEFS, type ArtifactTypeDef } from './list'

export { artifactKinds } from './kinds'
export { ARTIFACT_TYPE_DEFS, type ArtifactType, type ArtifactTypeDef } from './list'

const byNames = (namesOf: (def: ArtifactTypeDef) => readonly string[]): ReadonlyMap<string, ArtifactTypeDef> =>
  new Map(ARTIFACT_TYPE_DEFS.flatMap((def) => namesOf(def).map((name) => [name, def] as const)))

const byCanvasType = byNames(({ canvasType }) => [canvasType])
const byAlias = byNames(({ aliases }) => aliases)
const byBlockType = byNames(({ standaloneAliases }) => standaloneAliases)
const byKind = byNames(({ kinds = [] }) => kinds)

const MARKDOWN_LANGUAGES = ['markdown', 'md', 'text/markdown']

export const getArtifactDef = (canvasType: string): ArtifactTypeDef | undefined => byCanvasType.get(canvasType)

/** By a block's type, and for a block of the type "artifact" by the name that the artifact has there. */
export function resolveArtifactDef(
  blockType: string,
  artifactType?: string,
  /** Markdown is then a document of its own, and no page. */
  markdownAsDocument = false,
): ArtifactTypeDef | undefined {
  if (blockType !== 'artifact') return byBlockType.get(blockType)
  const isDocument = markdownAsDocument && MARKDOWN_LANGUAGES.includes(artifactType ?? '')
  return isDocument ? getArtifactDef('markdown') : (byAlias.get(artifactType ?? '') ?? getArtifactDef('html'))
}

export const artifactDefForKind = (kind: string): ArtifactTypeDef | undefined =>
  isTableKindSlug(kind) ? getArtifactDef('kind_value') : byKind.get(kind)
