import { globalSlot } from '@quendal/kit/global-slot'
import type { useSavedArtifact } from '@quendal/rich-content/canvas/use-saved-artifact'
import type { ComponentType } from 'react'

/** What the application around puts here for artifacts. */
interface CanvasRenderers {
  /** Draws what can be done about a failure. */
  ErrorMenu?: ComponentType<{ error: string }>
  /** Reads saved artifacts in place of `useSavedArtifact`. */
  useCanvasItem?: (
    id: string,
    options: { resolve: 'latest' },
  ) => Pick<ReturnType<typeof useSavedArtifact>, 'row' | 'loading'>
  copyNotify?: (message: string, level: string) => void
}

/** The clipboard looks here too, for `copyNotify`. */
const artifactRenderers = () =>
  globalSlot('quendal.rich-content.artifact-renderers', () => ({
    canvas: {} as CanvasRenderers,
    panes: new Map(),
    drawnPanes: new Map(),
    frames: {},
    host: new Map(),
    drawn: new Map(),
  }))

export const artifactCanvasRenderers = (): CanvasRenderers => artifactRenderers().canvas

export function ArtifactErrorMenu({ error }: { error: string }) {
  const { ErrorMenu } = artifactCanvasRenderers()
  return ErrorMenu ? <ErrorMenu error={error} /> : null
}
