/** Calls back with the time at which the person sees what the page shows now. */
export function whenDrawn(then: (now: number) => void): void {
  requestAnimationFrame(() => setTimeout(() => then(performance.now())))
}
