import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import { useOnDemand } from '../use-on-demand'
import type { VoiceStripProps } from './strip-parts'

const strips = createDeferredLoader(() => import('./strip-parts'))

/** So that the first recording needs no second wait. */
export function preloadVoiceStrips(): void {
  strips.load().catch(() => {
    // Drawing them tries again, and tells.
  })
}

/** Says that the field listens, or that it is still writing down what it heard. */
export function VoiceStrip({ shows, ...props }: VoiceStripProps & { shows: 'listening' | 'finalizing' | undefined }) {
  const parts = useOnDemand(strips, shows !== undefined)
  if (!parts || !shows) return null
  const Strip = shows === 'listening' ? parts.ListeningStrip : parts.FinalizingStrip
  return <Strip {...props} />
}
