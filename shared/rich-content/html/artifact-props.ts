export interface PageArtifactProps {
  /** "canvas", or anything else for a place in an answer. */
  mode?: string
  raw?: string
  data?: unknown
  metadata?: Readonly<Record<string, unknown>>
  /** Anybody may see this page, whoever wrote what is in it. */
  isPublic?: boolean
}

/** The first text among what an artifact may keep its content in. */
export const firstText = (...places: readonly unknown[]): string =>
  places.find((place): place is string => typeof place === 'string') ?? ''
