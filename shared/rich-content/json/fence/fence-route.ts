/** What is known of a JSON fence and of the place that it stands in. */
export interface FenceFacts {
  readonly isStreaming: boolean
  /** The text is whole and valid. */
  readonly isJson: boolean
  /** False where the JSON is shown as the source of a kind. */
  readonly canConvert: boolean
  readonly isSchema: boolean
  /** The value, or a text in it, names a kind that isn't known to be gone. */
  readonly hasLiveKind: boolean
  /** The text looks as if it held a kind, or would soon. */
  readonly looksLikeKind: boolean
  readonly hasKindMarkers: boolean
  /** The same value is being drawn as its kind further out. */
  readonly isDrawnAbove: boolean
  readonly inKindChat: boolean
  /** JSON that arrives shows in the viewer too. */
  readonly viewerFirst: boolean
  /** The host has a JSON viewer of its own. */
  readonly viewerBound: boolean
}

export type FenceRoute = 'viewer' | 'loading-kind' | 'arriving-viewer' | 'arriving-card' | 'answer-value' | 'generic'

/** How the fence is drawn. */
export function fenceRoute(fence: FenceFacts): FenceRoute {
  const { isStreaming, isJson, canConvert, isSchema, hasLiveKind, looksLikeKind, hasKindMarkers } = fence
  if (isStreaming) {
    if (fence.inKindChat && looksLikeKind) return 'loading-kind'
    return fence.viewerFirst ? 'arriving-viewer' : 'arriving-card'
  }
  if (!isJson || !canConvert || isSchema) return 'viewer'
  if (hasLiveKind && !fence.isDrawnAbove) return 'answer-value'
  return fence.viewerBound && (hasLiveKind || looksLikeKind || hasKindMarkers) ? 'generic' : 'viewer'
}
