import type { Emits, Unlisten } from './port'

type Listener = (...args: never) => void

/** The port's events. A listener that throws is an uncaught error of the process, but harms no other listener. */
export class Emitter<Events extends Record<keyof Events, readonly unknown[]>> implements Emits<Events> {
  readonly #listeners = new Map<keyof Events, Set<{ readonly listener: Listener }>>()

  on<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): Unlisten {
    const entries = this.#listeners.get(name) ?? new Set()
    const entry = { listener }
    this.#listeners.set(name, entries.add(entry))
    return () => void entries.delete(entry)
  }

  once<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): Unlisten {
    const unlisten = this.on(name, (...args) => {
      unlisten()
      listener(...args)
    })
    return unlisten
  }

  emit<Name extends keyof Events>(name: Name, ...args: Events[Name]): void {
    const entries = this.#listeners.get(name)
    for (const entry of [...(entries ?? [])]) {
      if (!entries?.has(entry)) continue
      try {
        entry.listener(...(args as never))
      } catch (error) {
        queueMicrotask(() => {
          throw error
        })
      }
    }
  }

  /** Tells of something that a listener may stop, and returns whether it may go on. */
  protected allows(tell: (cancel: () => void) => void): boolean {
    let allowed = true
    tell(() => {
      allowed = false
    })
    return allowed
  }

  /** Of one event, or of all. */
  listenerCount(name?: keyof Events): number {
    if (name !== undefined) return this.#listeners.get(name)?.size ?? 0
    return [...this.#listeners.values()].reduce((count, entries) => count + entries.size, 0)
  }

  protected forgetListeners(): void {
    this.#listeners.clear()
  }
}
