// Artifacts have no views yet, so that no block type leads to one.

/** Whether blocks of the type are drawn as an artifact. */
export const hasArtifactView = (_blockType: string): boolean => false
