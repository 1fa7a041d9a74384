// Runs in the pages' own world. Where the desktop enlarges text, the engine draws what `scrollBy` has scrolled by less than it
// has scrolled it: a press then lands on something else than what stands there. `scrollTo` does both alike.
export {}

// Pages often have a function called `scrollTo`, or keep a `scrollY` of their own.
const { scrollTo } = window
const scrollElementTo = Element.prototype.scrollTo
const placeOf = (name: 'scrollX' | 'scrollY') =>
  Object.getOwnPropertyDescriptor(window, name) as { readonly get: (this: Window) => number }
const { get: readX } = placeOf('scrollX')
const { get: readY } = placeOf('scrollY')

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
  Reflect.apply(scrollElementTo, this, [{ left: this.scrollLeft + left, top: this.scrollTop + top, behavior }])
}

window.scrollBy = (...way: readonly unknown[]) => {
  const { left, top, behavior } = distanceOf(way)
  Reflect.apply(scrollTo, window, [{ left: readX.call(window) + left, top: readY.call(window) + top, behavior }])
}
