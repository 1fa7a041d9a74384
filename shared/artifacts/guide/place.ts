import { type ArtifactProps, artifactStateKey } from '@quendal/rich-content/artifacts/data'

/** The message that an artifact stands in, and the ids by which other parts of the application know it. */
export type ArtifactPlace = Pick<ArtifactProps, 'taskId' | 'artifactId' | 'conversationId' | 'messageId' | 'blockIndex'>

export const placeOf = ({
  taskId,
  artifactId,
  conversationId,
  messageId,
  blockIndex,
}: ArtifactProps): ArtifactPlace => ({
  taskId: artifactStateKey(taskId, artifactId),
  artifactId,
  conversationId,
  messageId,
  blockIndex,
})

/** The text that the artifact was written as. */
export const writtenSource = ({ data, raw = '' }: ArtifactProps): string => (typeof data === 'string' ? data : raw)
