export { ArtifactErrorMenu, artifactCanvasRenderers } from './renderers'
export { UnreadableArtifact, type UnreadableArtifactProps } from './unreadable-artifact'
