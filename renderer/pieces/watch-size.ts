/**
 * Calls `report` at once and after every change of the element's size, until the function that it returns is called.
 */
export function watchSize(element: Element, report: () => void): () => void {
  const observer = new ResizeObserver(report)
  observer.observe(element)
  report()
  return () => observer.disconnect()
}
