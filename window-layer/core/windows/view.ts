import type { Bounds, View } from '../../port'
import type { Host } from '../../wire'
import type { CorePage } from '../pages/page'

export const wholePixels = ({ x, y, width, height }: Bounds): Bounds => ({
  x: Math.round(x),
  y: Math.round(y),
  width: Math.max(0, Math.round(width)),
  height: Math.max(0, Math.round(height)),
})

export class CoreView implements View {
  readonly page: CorePage
  readonly #host: Host
  #bounds: Bounds = { x: 0, y: 0, width: 0, height: 0 }

  constructor(page: CorePage, host: Host) {
    this.page = page
    this.#host = host
  }

  bounds(): Bounds {
    return this.#bounds
  }

  setBounds(bounds: Bounds): void {
    this.#bounds = wholePixels(bounds)
    this.#host.tell('page.place', { page: this.page.id, bounds: this.#bounds })
  }

  setBackground(color: string): void {
    this.#host.tell('page.background', { page: this.page.id, color })
  }
}
