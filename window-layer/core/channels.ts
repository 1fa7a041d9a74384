import { Emitter } from '../emitter'
import type { Channels, Page, Unlisten } from '../port'
import { type FromBridge, messageOf } from '../wire'
import type { CorePage } from './pages/page'

type Handler = Parameters<Channels['handle']>[1]

function isBridgeMessage(message: unknown): message is FromBridge {
  const { channel, args, ask } = Object(message)
  return (
    typeof channel === 'string' &&
    Array.isArray(args) &&
    args.every((arg) => typeof arg === 'object' && arg !== null) &&
    (ask === undefined || typeof ask === 'string')
  )
}

export class CoreChannels implements Channels {
  readonly #handlers = new Map<string, Handler>()
  readonly tells = new Emitter<Record<string, [page: Page, ...args: readonly unknown[]]>>()

  handle(channel: string, handler: Handler): Unlisten {
    if (this.#handlers.has(channel)) throw new Error(`the channel "${channel}" already has a handler`)
    this.#handlers.set(channel, handler)
    return () => {
      if (this.#handlers.get(channel) === handler) this.#handlers.delete(channel)
    }
  }

  listen(channel: string, listener: (page: Page, ...args: readonly unknown[]) => void): Unlisten {
    return this.tells.on(channel, listener)
  }

  async receive(page: CorePage, message: unknown): Promise<void> {
    if (!isBridgeMessage(message)) return
    const { channel, ask } = message
    const args = message.args.map(({ value }) => value)
    if (ask === undefined) return this.tells.emit(channel, page, ...args)

    const deliver = page.wayToThisDocument()
    try {
      const handler = this.#handlers.get(channel)
      if (!handler) throw new Error(`Nothing answers on "${channel}".`)
      deliver({ answers: ask, value: await handler(page, ...args) })
    } catch (error) {
      deliver({ answers: ask, error: messageOf(error) })
    }
  }
}
