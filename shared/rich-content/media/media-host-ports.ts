import { globalSlot } from '@quendal/kit/global-slot'
import { ownValue } from '@quendal/kit/own-value'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ComponentType, type Ref, type RefCallback, use, useCallback, useEffect, useRef } from 'react'
import type { HealAttempt, MediaRef, MediaResolution } from './media-client'

export interface MediaFailure {
  readonly phase: 'resolve' | 'blob' | 'element-load' | 'session' | 'recovery' | 'heal'
  /** Its label in reports. */
  readonly mediaRef: string
  /** The person now sees a failure. */
  readonly terminal: boolean
  readonly message: string
  readonly retryOutcome?: 'not-attempted' | 'retried' | 'recovery-failed'
  readonly status?: number
  readonly healed?: boolean
  readonly healedBy?: string
  readonly attempts?: readonly HealAttempt[]
  readonly diagnosis?: string
}

type MediaFailureReport = MediaFailure & { readonly source: 'media' }

export interface MediaActionContext {
  readonly ref: MediaRef
  readonly resolution: MediaResolution | null
  readonly fileName?: string
  readonly alt?: string
}

export interface PlaybackFacts {
  readonly isPlaying: boolean
  readonly source: 'file-media'
  readonly label: string
  readonly trackKey?: string
  /** Nothing before the player is in the page. */
  readonly element: HTMLMediaElement | null
}

type MediaAction = (context: MediaActionContext) => Promise<unknown>

/** What can be done with media, by name, such as `download`. */
interface MediaActions {
  readonly SharePopover?: ComponentType<MediaActionContext>
  readonly [name: string]: MediaAction | ComponentType<MediaActionContext> | undefined
}

/** What an embedding can bring for media. */
export interface MediaHostPorts {
  readonly diagnostics?: { capture(report: MediaFailureReport): void }
  readonly actions?: MediaActions
  /** Hooks that keep one player of the page playing at a time. */
  readonly playbackSession?: {
    useMediaElementSink(ref: Ref<HTMLMediaElement> | undefined): RefCallback<HTMLMediaElement>
    usePlaybackSession(facts: PlaybackFacts): void
  }
  /** Draws pictures that anybody may see, in the size that is needed. */
  readonly ImageComponent?: ComponentType<{
    src: string
    alt: string
    width: number
    height: number
    className?: string
    onError(event: unknown): void
  }>
}

export const MediaHostPortsContext = sharedContext<MediaHostPorts>(
  'quendal.media.host-ports-context',
  Object.freeze({}),
)

export const useMediaHostPorts = (): MediaHostPorts => use(MediaHostPortsContext)

/** The action of that name. `SharePopover` is a component, and so no action. */
export const mediaActionOf = (actions: MediaActions | undefined, name: string): MediaAction | undefined =>
  name === 'SharePopover' ? undefined : (ownValue(actions ?? {}, name) as MediaAction | undefined)

const latch = () => globalSlot('quendal.media.failure-latch', () => new Set<string>())

/** Tells of each medium once that it failed, and once that it nearly did. */
function reportMediaFailure(ports: MediaHostPorts, failure: MediaFailure): void {
  const key = `${failure.terminal ? 'terminal' : 'warning'}|${failure.mediaRef}`
  if (latch().has(key)) return
  latch().add(key)
  const report: MediaFailureReport = { ...failure, source: 'media' }
  try {
    if (ports.diagnostics) {
      ports.diagnostics.capture(report)
      return
    }
  } catch {
    // The sink's failure says nothing of the media. The report goes to the console instead.
  }
  console.error(
    '[@quendal/media] media failure (no diagnostics sink captured it — bind MediaHostPorts.diagnostics.capture to your error system)',
    report,
  )
}

export function useMediaFailureReporter(): (failure: MediaFailure) => void {
  const ports = useMediaHostPorts()
  const latest = useRef(ports)
  useEffect(() => {
    latest.current = ports
  }, [ports])
  return useCallback((failure) => reportMediaFailure(latest.current, failure), [])
}
