/** The name under which a carrier, such as a cookie, holds the viewport hint's value. */
export const VIEWPORT_HINT_NAME = 'orvek-tw'

/** The hint as its carrier holds it. What `a` and `c` mean is the carrier's matter. */
export function viewportHintValue(width: number, a: number, c: unknown): string {
  return encodeURIComponent(JSON.stringify({ w: Math.round(width), a: Math.round(a), c }))
}
