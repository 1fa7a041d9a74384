/** The elements of an SVG have no layout width. */
interface ScaledElement {
  readonly offsetWidth?: number
  readonly parentElement: ScaledElement | null
  getBoundingClientRect(): { readonly width: number }
}

/** Layout widths are whole pixels and drawn ones are not, so a scale this near to 1 is only rounding. */
const ROUNDING = 0.02

/** How much larger than its layout size the element is drawn, through zoom and transforms. */
export function cssScaleOf(element: ScaledElement | null | undefined): number {
  for (let measured = element; measured; measured = measured.parentElement) {
    if (!measured.offsetWidth) continue
    const scale = measured.getBoundingClientRect().width / measured.offsetWidth
    if (scale > 0) return Number.isFinite(scale) && Math.abs(scale - 1) >= ROUNDING ? scale : 1
  }
  return 1
}
