import { type ComponentType, lazy, useEffect, useLayoutEffect } from 'react'
import {
  chunkFileOf,
  chunkSourceOf,
  isAppBooted,
  isChunkLoadFailure,
  isOfflineChunkFailure,
  loadChunk,
  reportChunkLoadError,
  retrySourceNow,
} from '../chunk-loading'
import { SteadySuspense } from './steady-suspense'

let namelessParts = 0

/** Before the page has booted a missing part is a broken page, which its error boundary should say. */
const canStandIn = (error: unknown) => isOfflineChunkFailure(error) || (isAppBooted() && isChunkLoadFailure(error))

/** One lazily loaded component: its shared load, and what is drawn for it until that has succeeded. */
export class LazyPart<Props extends object> {
  loaded: ComponentType<Props> | undefined
  #loading: Promise<ComponentType<Props>> | undefined
  #attempt = this.#newAttempt()
  #source: string | undefined
  readonly #landing = Promise.withResolvers<{ default: ComponentType<Props> }>()
  readonly #Landed: ComponentType<Props> = lazy(() => this.#landing.promise)

  constructor(
    private readonly loader: () => Promise<ComponentType<Props>>,
    private readonly Missing?: ComponentType<Props>,
  ) {}

  /** What an instance that mounts now draws. Unless the part has loaded, it suspends. */
  get component(): ComponentType<Props> {
    return this.loaded ?? this.#attempt
  }

  readonly load = (): Promise<ComponentType<Props>> => {
    this.#loading ??= loadChunk(this.loader).then(
      (component) => {
        this.loaded = component
        this.#landing.resolve({ default: component })
        return component
      },
      (error: unknown) => {
        // A part that threw while it ran keeps its error: asked again, WebKit would hand it out half built.
        if (isChunkLoadFailure(error)) this.#loading = undefined
        throw error
      },
    )
    return this.#loading
  }

  #newAttempt(): ComponentType<Props> {
    const attempt: ComponentType<Props> = lazy(async () => ({
      default: await this.load().catch((error: unknown) => this.#afterFailure(error, attempt)),
    }))
    return attempt
  }

  #afterFailure(error: unknown, attempt: ComponentType<Props>): ComponentType<Props> {
    const StandIn = canStandIn(error) ? this.#standInFor(error) : undefined
    return (props) => {
      // Later draws get a fresh load only once this failure has been drawn. React keeps nothing of a component
      // that suspended, so with a fresh load in place any earlier it would load and fail without end.
      useLayoutEffect(() => {
        if (this.#attempt === attempt) this.#attempt = this.#newAttempt()
        if (!StandIn) throw error
      }, [])
      return StandIn ? <StandIn {...props} /> : null
    }
  }

  /** Draws the face for a missing part, or nothing, until a retry has succeeded, and then the real component. */
  #standInFor(error: unknown): ComponentType<Props> {
    // Where the message names no file all parts would share one source, and one that throws end the retries of all.
    this.#source ??= chunkFileOf(error) ?? `${chunkSourceOf(error)} (part ${++namelessParts})`
    const { Missing } = this
    const source = this.#source
    const Landed = this.#Landed
    reportChunkLoadError(error, { source, standIn: true, retry: this.load })
    return function StandIn(props) {
      useEffect(() => retrySourceNow(source))
      return (
        <SteadySuspense fallback={Missing ? <Missing {...props} /> : null}>
          <Landed {...props} />
        </SteadySuspense>
      )
    }
  }
}
