export interface OpenInCanvasRequest {
  readonly blockType: string
  readonly title: string
  readonly data: unknown
  readonly artifactId?: string
  readonly messageId?: string
  readonly conversationId?: string
}

export interface CanvasOpener {
  readonly available: boolean
  readonly disabledReason?: string
  openInCanvas(request: OpenInCanvasRequest): Promise<boolean>
  readonly busy: boolean
  readonly lastResult: unknown
}

const NO_CANVAS: CanvasOpener = {
  available: false,
  openInCanvas: async () => false,
  busy: false,
  lastResult: null,
}

/** There is no canvas yet, so views leave out what would open in one. */
export const useOpenInCanvas = (): CanvasOpener => NO_CANVAS
