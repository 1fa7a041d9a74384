import type { Clipboard } from '../port'
import type { Host } from '../wire'

export class CoreClipboard implements Clipboard {
  readonly #host: Host

  constructor(host: Host) {
    this.#host = host
  }

  readText(): Promise<string> {
    return this.#host.ask('clipboard.read', null)
  }

  writeText(text: string): Promise<void> {
    return this.#host.ask('clipboard.write', { text })
  }
}
