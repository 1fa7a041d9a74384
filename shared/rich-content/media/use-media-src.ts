import { useEffect, useMemo, useRef, useSyncExternalStore } from 'react'
import { type MediaRef, useMediaClient } from './media-client'
import { useMediaFailureReporter } from './media-host-ports'
import { MediaLoad, type MediaSrcState } from './media-load'
import { mediaRefKey } from './media-refs'

interface MediaSrc extends MediaSrcState {
  onLoadError(event?: unknown): void
  retry(): void
}

interface MediaSrcOptions {
  /** The element hands the pixels to a script. */
  crossOrigin?: boolean
  /** Told when a failure is final. */
  onTerminal?(event: unknown): void
}

/** The address of media for an element, which hands back each failure to load it. */
export function useMediaSrc(ref: MediaRef | null | undefined, options: MediaSrcOptions = {}): MediaSrc {
  const { crossOrigin = false, onTerminal } = options
  const client = useMediaClient()
  const report = useMediaFailureReporter()
  const key = mediaRefKey(ref)
  const latest = useRef(onTerminal)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a reference is what its key says.
  const load = useMemo(() => new MediaLoad(client, ref ?? null, crossOrigin), [client, key, crossOrigin])
  useEffect(() => {
    latest.current = onTerminal
  }, [onTerminal])
  useEffect(() => {
    load.tell({ report, onTerminal: (event) => latest.current?.(event) })
    return load.start()
  }, [load, report])
  const state = useSyncExternalStore(load.subscribe, load.getView, load.getView)
  return useMemo(() => ({ ...state, onLoadError: load.onLoadError, retry: load.retry }), [state, load])
}
