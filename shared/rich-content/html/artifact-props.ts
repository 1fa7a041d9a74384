import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'

export type PageArtifactProps = Pick<ArtifactProps, 'mode' | 'raw' | 'data' | 'metadata' | 'isPublic'>
