import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { createListeners } from '@quendal/kit/listeners'

export type EngineState = 'waiting' | 'ready' | 'failed'

/**
 * A step of the markdown pipeline whose code is too large to come along. A text that needs it is drawn without it for the
 * moment, and again whenever the state changes.
 */
export class LateEngine<Pass> {
  #pass: Pass | undefined
  #loading: Promise<void> | undefined
  #hasFailed = false
  readonly #listeners = createListeners('[rich-content] a text threw when a late engine came')
  readonly #loader: () => Promise<{ default: Pass }>
  readonly #complaint: string | undefined

  /** The complaint goes to the console, with the error, when a load fails. */
  constructor(loader: () => Promise<{ default: Pass }>, complaint?: string) {
    this.#loader = loader
    this.#complaint = complaint
  }

  get pass(): Pass | undefined {
    return this.#pass
  }

  get state(): EngineState {
    if (this.#pass) return 'ready'
    return this.#hasFailed ? 'failed' : 'waiting'
  }

  /** The first one stays. */
  install(pass: Pass): void {
    if (this.#pass) return
    this.#pass = pass
    this.#listeners.tell()
  }

  readonly onChange = this.#listeners.subscribe

  /** One load for all who ask while it runs. It rejects when that fails; the next call loads again. */
  load(): Promise<void> {
    if (this.#pass) return Promise.resolve()
    this.#loading ??= loadWithRecovery(this.#loader).then(
      (module) => this.install(module.default),
      (error: unknown) => {
        this.#loading = undefined
        this.#hasFailed = true
        if (this.#complaint !== undefined) console.error(this.#complaint, error)
        this.#listeners.tell()
        throw error
      },
    )
    return this.#loading
  }
}
