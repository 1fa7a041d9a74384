import { createListeners } from '@quendal/kit/listeners'

/** An applet shows itself by then, whatever it still waits for. */
const LONGEST_WAIT_MS = 5000

const noRelease = () => {}

/**
 * Keeps an applet hidden until its first reads have answered, so that it does not appear piece by piece. Once open, it
 * stays open.
 */
export class FirstAnswerGate {
  readonly #listeners = createListeners('[applets] a listener of the first answer threw')
  #holds = 0
  #isOpen = false
  #timer: ReturnType<typeof setTimeout> | undefined

  /** Returns what lets go of it. */
  hold(): () => void {
    if (this.#isOpen) return noRelease
    this.#holds += 1
    this.#timer ??= setTimeout(() => this.#open(), LONGEST_WAIT_MS)
    this.#listeners.tell()
    let isHeld = true
    return () => {
      if (!isHeld) return
      isHeld = false
      this.#holds -= 1
      // A read that ends may begin the next one in the same turn.
      queueMicrotask(() => {
        if (this.#holds === 0) this.#open()
      })
    }
  }

  readonly closed = (): boolean => !this.#isOpen && this.#holds > 0

  readonly subscribe = this.#listeners.subscribe

  #open(): void {
    if (this.#isOpen) return
    this.#isOpen = true
    clearTimeout(this.#timer)
    this.#listeners.tell()
  }
}
