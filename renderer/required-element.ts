/** An element that the page's own markup holds. Without it the page cannot work, and stops by saying which. */
export function requiredElement<Found extends Element = HTMLElement>(within: ParentNode, selector: string): Found {
  const found = within.querySelector<Found>(selector)
  if (!found) throw new Error(`The page has no element ${selector}.`)
  return found
}
