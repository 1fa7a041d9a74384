import { globalSlot } from '@quendal/kit/global-slot'
import { flushSync } from 'react-dom'

/** Reads the layout, and answers what is to be written. */
export type Measure = () => () => void

/** One watch for all clamps: all are read before any is written, so that 500 of them cost one layout. */
class SizeWatch {
  readonly #measures = new Map<Element, Measure>()
  /** Those with a new way to measure. They are measured once everything that is drawn with them has been drawn. */
  readonly #fresh = new Set<Element>()
  readonly #observer = new ResizeObserver((entries) => this.#measure(entries.map(({ target }) => target)))

  watch(box: Element, measure: Measure): void {
    if (!this.#measures.has(box)) this.#observer.observe(box)
    this.#measures.set(box, measure)
    if (this.#fresh.size === 0) queueMicrotask(() => this.#measureFresh())
    this.#fresh.add(box)
  }

  forget(box: Element): void {
    this.#measures.delete(box)
    this.#observer.unobserve(box)
  }

  #measureFresh(): void {
    const boxes = [...this.#fresh]
    this.#fresh.clear()
    this.#measure(boxes)
  }

  #measure(boxes: readonly Element[]): void {
    const writes = boxes.map((box) => this.#measures.get(box)?.())
    // At once, so that no frame shows the content uncut.
    flushSync(() => {
      for (const write of writes) write?.()
    })
  }
}

export const sizeWatch = () => globalSlot('quendal.design-system.chat-clamp-watch', () => new SizeWatch())
