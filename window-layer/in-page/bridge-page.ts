// The bridge's half in the page's own world: it builds the object that the hidden half describes.
import type { BridgeMethod } from '../port/bridge-world'
import { linkWorlds, type ToHiddenWorld, type ToPageWorld } from './world-link'

interface Listening {
  readonly channel: string
  hear(payload: unknown): void
}

interface Asked {
  resolve(value: unknown): void
  reject(error: Error): void
}

/** No map: the page's scripts can change what all maps do, and would be handed the answers. */
const pending: Record<string, Asked> = Object.create(null)
const listening = new Set<Listening>()
/** Keeps an answer that was on its way to the last document from settling an ask of this one. */
const documentName = Math.random().toString(36).slice(2)
let lastAsk = 0

function methodFor(method: BridgeMethod) {
  if ('ask' in method) {
    return (...args: readonly unknown[]) =>
      new Promise((resolve, reject) => {
        const ask = `${documentName}-${++lastAsk}`
        toHidden({ channel: method.ask, args: args.map((value) => ({ value })), ask })
        pending[ask] = { resolve, reject }
      })
  }
  return (listener: (payload?: unknown) => void) => {
    const entry: Listening = { channel: method.listen, hear: method.payload ? listener : () => listener() }
    listening.add(entry)
    return method.payload ? () => void listening.delete(entry) : undefined
  }
}

function tellListeners(channel: string, payload: unknown): void {
  for (const { hear } of [...listening].filter((entry) => entry.channel === channel)) {
    try {
      hear(payload)
    } catch (error) {
      reportError(error)
    }
  }
}

const toHidden = linkWorlds<ToHiddenWorld, ToPageWorld>('page', (message) => {
  if ('expose' in message) {
    const methods = Object.entries(message.methods).map(([name, method]) => [name, methodFor(method)])
    const value = Object.freeze(Object.fromEntries(methods))
    // A page that runs code of others takes the object off its window before it does.
    Object.defineProperty(window, message.expose, { value, enumerable: true, configurable: true })
  } else if ('channel' in message) {
    tellListeners(message.channel, message.value)
  } else {
    const ask = pending[message.answers]
    delete pending[message.answers]
    if (message.error === undefined) ask?.resolve(message.value)
    else ask?.reject(new Error(message.error))
  }
})
