/** Prints this window alone. The system's dialog holds the whole page until it is closed, which the timeline then tells. */
export function callPrint(shown: Window): void {
  const start = performance.now()
  try {
    shown.print()
  } finally {
    performance.measure('orvek:modal-dialog', { start, end: performance.now() })
  }
}
