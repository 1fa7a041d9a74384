/*
 * Counts changes and tells listeners of them, so that a view can redraw when its own kind moves or
 * when anything does. The numbers only grow, and each bump raises its number before it tells, so a
 * listener that reads back sees the new value.
 */
import { createListeners, type Listeners } from '@quendal/kit/listeners'

const COMPLAINT = '[content-ir] a listener of kinds threw'

/** Counts the changes of each kind, and of all, for whoever draws them. */
export class KindVersions {
  #epoch = 0
  #version = 0
  readonly #counts = new Map<string, number>()
  readonly #listeners = createListeners(COMPLAINT)
  readonly #byKind = new Map<string, Listeners>()

  readonly version = (): number => this.#version
  /**
   * The epoch is part of the sum, so bumpAll moves even a kind without a count: epoch 2 and count
   * 3 give 5.
   */
  readonly ofKind = (kind: string): number => this.#epoch + (this.#counts.get(kind) ?? 0)

  readonly subscribe = this.#listeners.subscribe

  readonly subscribeKind = (kind: string, listener: () => void): (() => void) => {
    const listeners = this.#byKind.get(kind) ?? createListeners(COMPLAINT)
    this.#byKind.set(kind, listeners)
    const stop = listeners.subscribe(listener)
    return () => {
      stop()
      // The identity check keeps a late second call from dropping a newer set made for the same
      // kind.
      if (listeners.size === 0 && this.#byKind.get(kind) === listeners) this.#byKind.delete(kind)
    }
  }

  readonly bumpKind = (kind: string): void => {
    this.#counts.set(kind, (this.#counts.get(kind) ?? 0) + 1)
    this.#byKind.get(kind)?.tell()
  }

  readonly bumpVersion = (): void => {
    this.#version += 1
    this.#listeners.tell()
  }

  /** These kinds have changed. */
  readonly bump = (kinds: Iterable<string>): void => {
    const changed = [...new Set(kinds)]
    for (const kind of changed) this.bumpKind(kind)
    if (changed.length > 0) this.bumpVersion()
  }

  /** Any kind may have changed. */
  readonly bumpAll = (): void => {
    this.#epoch += 1
    for (const listeners of [...this.#byKind.values()]) listeners.tell()
    this.bumpVersion()
  }
}
