/** Stands for an element, and stays where that was last seen once it has left the page. */
export class RememberedAnchor {
  #kept: DOMRect | undefined

  /** Under this name the placing finds the scrolling boxes that move the anchor. */
  constructor(readonly contextElement: Element) {}

  getBoundingClientRect(): DOMRect {
    if (!this.#kept || this.contextElement.isConnected) this.#kept = this.contextElement.getBoundingClientRect()
    return this.#kept
  }
}
