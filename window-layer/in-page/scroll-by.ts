// Runs in the pages' own world. Where the desktop enlarges text, the engine draws what `scrollBy` has scrolled by less than it
// has scrolled it: a press then lands on something else than what stands there. `scrollTo` does both alike.
export {}

interface Distance extends ScrollOptions {
  readonly left: number
  readonly top: number
}

function distanceOf([first, second]: readonly unknown[]): Distance {
  const { left, top, behavior } = (
    typeof first === 'object' && first ? first : { left: first, top: second }
  ) as ScrollToOptions
  const finite = (length: unknown) => (Number.isFinite(Number(length)) ? Number(length) : 0)
  return { left: finite(left), top: finite(top), behavior }
}

Element.prototype.scrollBy = function (this: Element, ...way: readonly unknown[]) {
  const { left, top, behavior } = distanceOf(way)
  this.scrollTo({ left: this.scrollLeft + left, top: this.scrollTop + top, behavior })
}

window.scrollBy = (...way: readonly unknown[]) => {
  const { left, top, behavior } = distanceOf(way)
  scrollTo({ left: scrollX + left, top: scrollY + top, behavior })
}
