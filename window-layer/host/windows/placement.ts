import type Gtk from 'gi://Gtk?version=3.0'
import type { Bounds } from '../../port/geometry'
import { whenIdle } from '../gjs'

/** How long a window manager gets to carry out a placement, before what it did instead is believed. */
const SETTLE_MS = 500

const isSame = (one: Bounds, other: Bounds) =>
  one.x === other.x && one.y === other.y && one.width === other.width && one.height === other.height

/** Puts a window where it is wanted, and reports where it is, without the steps in between. */
export class Placement {
  readonly #window: Gtk.Window
  readonly #report: (bounds: Bounds, placement: number) => void
  #bounds: Bounds
  #count = 0
  #settling: ReturnType<typeof setTimeout> | null = null
  #looking = false
  #destroyed = false

  constructor(window: Gtk.Window, bounds: Bounds, report: (bounds: Bounds, placement: number) => void) {
    this.#window = window
    this.#bounds = bounds
    this.#report = report
    window.set_default_size(bounds.width, bounds.height)
    window.connect('configure-event', () => {
      this.look()
      return false
    })
  }

  place(bounds: Bounds, count: number): void {
    this.#bounds = bounds
    this.#count = count
    this.#window.unmaximize()
    this.apply()
    this.#report(bounds, count)
  }

  /** Also before each showing: a window manager forgets where a hidden window was. */
  apply(): void {
    const { x, y, width, height } = this.#bounds
    this.#window.resize(Math.max(1, width), Math.max(1, height))
    this.#window.move(x, y)
    this.#stopSettling()
    this.#settling = setTimeout(() => {
      this.#settling = null
      this.look()
    }, SETTLE_MS)
  }

  look(): void {
    if (this.#looking) return
    this.#looking = true
    whenIdle(() => {
      this.#looking = false
      if (this.#destroyed) return
      const now = this.#window.get_mapped() ? this.#actual() : this.#bounds
      if (this.#settling !== null && !isSame(now, this.#bounds)) return
      this.#bounds = now
      this.#report(now, this.#count)
    })
  }

  destroy(): void {
    this.#destroyed = true
    this.#stopSettling()
  }

  #actual(): Bounds {
    const [x, y] = this.#window.get_position()
    const [width, height] = this.#window.get_size()
    return { x, y, width, height }
  }

  #stopSettling(): void {
    if (this.#settling !== null) clearTimeout(this.#settling)
    this.#settling = null
  }
}
