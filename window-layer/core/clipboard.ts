import type { Clipboard } from '../port'
import type { Host } from '../wire'

export class CoreClipboard implements Clipboard {
  readonly #host: Host
  #forgetting = new AbortController()

  constructor(host: Host) {
    this.#host = host
  }

  get untilForgotten(): AbortSignal {
    return this.#forgetting.signal
  }

  readText(): Promise<string> {
    return this.#host.ask('clipboard.read', null)
  }

  writeText(text: string): Promise<void> {
    return this.#host.ask('clipboard.write', { text })
  }

  forget(): void {
    this.#host.tell('clipboard.forget', null)
    this.#forgetting.abort()
    this.#forgetting = new AbortController()
  }
}
