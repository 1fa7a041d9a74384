/**
 * Finds an element that stands in the page's own markup. Without it the page cannot work, so this throws and says
 * which.
 */
export function requiredElement<Found extends Element = HTMLElement>(within: ParentNode, selector: string): Found {
  const found = within.querySelector<Found>(selector)
  if (!found) throw new Error(`The page has no element ${selector}.`)
  return found
}
