import { type MermaidRenderOptions, mermaidStyleKey } from './style'

const CACHE_SIZE = 12

export interface Drawing {
  readonly svg: string
}

/** One place that shows drawings. Whoever names none always wants the drawing. */
type DrawingConsumer = object

export class MermaidRenderSupersededError extends Error {
  override readonly name = 'MermaidRenderSupersededError'
  constructor() {
    super('Mermaid render superseded by newer source')
  }
}

interface Pending {
  readonly drawing: Promise<Drawing>
  readonly waiting: Set<DrawingConsumer | null>
}

/** Draws one text after the other, each only once, and none that nobody waits for any more. */
export class DrawingQueue {
  readonly #draw: (source: string, options: MermaidRenderOptions) => Promise<Drawing>
  /** The last used stand last. */
  readonly #cache = new Map<string, Drawing>()
  readonly #pending = new Map<string, Pending>()
  readonly #wanted = new Map<DrawingConsumer, string>()
  #last: Promise<unknown> = Promise.resolve()

  constructor(draw: (source: string, options: MermaidRenderOptions) => Promise<Drawing>) {
    this.#draw = draw
  }

  render(source: string, options: MermaidRenderOptions, consumer: DrawingConsumer | null = null): Promise<Drawing> {
    const key = `${mermaidStyleKey(options)}\0${source}`
    if (consumer) this.#wanted.set(consumer, key)
    const known = this.#cache.get(key)
    if (known) {
      this.#keep(key, known)
      return Promise.resolve(known)
    }
    const pending = this.#pending.get(key)
    if (pending) {
      pending.waiting.add(consumer)
      return pending.drawing
    }
    const waiting = new Set([consumer])
    const drawing = this.#last.then(async () => {
      try {
        if (!this.#isWanted(key, waiting)) throw new MermaidRenderSupersededError()
        const drawn = await this.#draw(source, options)
        this.#keep(key, drawn)
        return drawn
      } finally {
        this.#pending.delete(key)
      }
    })
    this.#last = drawing.catch(() => {})
    this.#pending.set(key, { drawing, waiting })
    return drawing
  }

  /** The consumer waits for nothing any more. */
  release(consumer: DrawingConsumer): void {
    this.#wanted.delete(consumer)
  }

  #isWanted(key: string, waiting: ReadonlySet<DrawingConsumer | null>): boolean {
    return [...waiting].some((consumer) => consumer === null || this.#wanted.get(consumer) === key)
  }

  #keep(key: string, drawing: Drawing): void {
    this.#cache.delete(key)
    this.#cache.set(key, drawing)
    for (const oldest of this.#cache.keys()) {
      if (this.#cache.size <= CACHE_SIZE) break
      this.#cache.delete(oldest)
    }
  }
}
