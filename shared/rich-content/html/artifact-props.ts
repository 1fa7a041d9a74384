import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'

export type PageArtifactProps = Pick<ArtifactProps, 'mode' | 'raw' | 'data' | 'metadata' | 'isPublic'>

/** The first text among what an artifact may keep its content in. */
export const firstText = (...places: readonly unknown[]): string =>
  places.find((place): place is string => typeof place === 'string') ?? ''
