const encoder = new TextEncoder()

/** Entries that are kept. Whoever follows the log later gets them all, from wherever he left off. */
export class Log<Entry> {
  readonly entries: Entry[] = []
  #hasEnded = false
  readonly #waiting = new Set<() => void>()

  push(entry: Entry): void {
    this.entries.push(entry)
    this.#wake()
  }

  end(): void {
    this.#hasEnded = true
    this.#wake()
  }

  #wake() {
    for (const wake of [...this.#waiting]) wake()
    this.#waiting.clear()
  }

  /** The entries as text, as soon as they come. It ends with the log. */
  stream(textOf: (entry: Entry) => string, from = 0): ReadableStream<Uint8Array> {
    let next = from
    let leave: (() => void) | undefined
    let hasLeft = false
    return new ReadableStream<Uint8Array>(
      {
        pull: async (controller) => {
          while (next >= this.entries.length && !this.#hasEnded && !hasLeft) {
            await new Promise<void>((resolve) => {
              leave = resolve
              this.#waiting.add(resolve)
            })
          }
          if (hasLeft) return
          const fresh = this.entries.slice(next)
          next += fresh.length
          if (fresh.length > 0) controller.enqueue(encoder.encode(fresh.map(textOf).join('')))
          else controller.close()
        },
        cancel: () => {
          hasLeft = true
          if (leave) this.#waiting.delete(leave)
          leave?.()
        },
      },
      { highWaterMark: 0 },
    )
  }
}
