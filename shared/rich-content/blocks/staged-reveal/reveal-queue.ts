// The blocks of a finished message appear one after another, each when the one before it has drawn. All at once they
// would make the page jump, and compete for its one thread.

export const REVEAL_SLOT_MS = 250
export const HELD_SLOT_MS = 2500
/** How long a block waits to hear whether it is on screen. A hidden window never tells. */
const LOOK_MS = 100

type Release = () => void

interface Entry {
  reveal(): void
  /** Nothing while it isn't known. */
  isOnScreen: boolean | undefined
  holds: number
  hasDrawn: boolean
}

interface WaitingBlock {
  place(isOnScreen: boolean): void
  cancel(): void
}

export class RevealQueue {
  #waiting: Entry[] = []
  #current: Entry | undefined
  #pump: ReturnType<typeof setTimeout> | undefined
  #slot: ReturnType<typeof setTimeout> | undefined

  /** Those on screen come first, each group in the order in which they asked. */
  add(reveal: () => void): WaitingBlock {
    const entry: Entry = { reveal, isOnScreen: undefined, holds: 0, hasDrawn: false }
    this.#waiting.push(entry)
    const place = (isOnScreen: boolean) => {
      entry.isOnScreen = isOnScreen
      this.#pumpSoon()
    }
    const looking = setTimeout(() => entry.isOnScreen === undefined && place(false), LOOK_MS)
    return {
      place,
      cancel: () => {
        clearTimeout(looking)
        // One that is being revealed keeps its slot until that ends.
        this.#waiting = this.#waiting.filter((other) => other !== entry)
        this.#pumpSoon()
      },
    }
  }

  /** The content that was revealed last has drawn. */
  drawn(): void {
    if (!this.#current) return
    this.#current.hasDrawn = true
    this.#endIfDone(this.#current)
  }

  /** Keeps the next block waiting, for a while, until the current one has its parts. */
  hold(): Release {
    const entry = this.#current
    if (!entry) return () => {}
    entry.holds += 1
    this.#endAfter(HELD_SLOT_MS)
    let holds = true
    return () => {
      if (holds) entry.holds -= 1
      holds = false
      this.#endIfDone(entry)
    }
  }

  #endIfDone(entry: Entry): void {
    if (entry === this.#current && entry.hasDrawn && entry.holds === 0) this.#endSlot()
  }

  #endAfter(delayMs: number): void {
    clearTimeout(this.#slot)
    this.#slot = setTimeout(() => this.#endSlot(), delayMs)
  }

  #endSlot(): void {
    clearTimeout(this.#slot)
    this.#current = undefined
    this.#pumpSoon()
  }

  #pumpSoon(): void {
    if (this.#pump !== undefined || this.#current || this.#waiting.length === 0) return
    this.#pump = setTimeout(() => {
      this.#pump = undefined
      this.#revealNext()
    })
  }

  #revealNext(): void {
    if (this.#current) return
    const isUndecided = this.#waiting.some(({ isOnScreen }) => isOnScreen === undefined)
    const next = this.#waiting.find(({ isOnScreen }) => isOnScreen) ?? (isUndecided ? undefined : this.#waiting[0])
    if (!next) return
    this.#waiting = this.#waiting.filter((other) => other !== next)
    this.#current = next
    this.#endAfter(REVEAL_SLOT_MS)
    next.reveal()
  }
}

export const revealQueue = new RevealQueue()
