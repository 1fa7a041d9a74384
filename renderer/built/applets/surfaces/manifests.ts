import type { SurfaceDeclaration } from '@quendal/kit/actions'
import { globalSlot } from '@quendal/kit/global-slot'

/** What each surface declares: its page values, client tools and write targets. */
interface SurfaceManifests {
  /** Nothing for a surface that declares nothing. */
  of(surfaceName: string): SurfaceDeclaration | undefined
}

interface Registered {
  source: SurfaceManifests | null
  announced: boolean
}

const registered = () =>
  globalSlot<Registered>('quendal.surfaces.manifests', () => ({ source: null, announced: false }))

const EMPTY: SurfaceManifests = { of: () => undefined }

/** The host does this once, at its start. */
export function registerSurfaceManifests(source: SurfaceManifests): void {
  registered().source = source
}

export function surfaceManifests(): SurfaceManifests {
  const slot = registered()
  if (slot.source) return slot.source
  if (!slot.announced) {
    const so = 'so every surface reads as undeclared (no page values, client tools or write targets).'
    const remedy =
      "Register the host's manifests once at startup with registerSurfaceManifests() from @quendal/surfaces/registry."
    console.warn(`[chat surfaces] No surface manifests are registered, ${so} ${remedy}`)
  }
  slot.announced = true
  return EMPTY
}
