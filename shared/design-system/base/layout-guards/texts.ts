// What both guards read of an element's text.

const EXCERPT_LENGTH = 60

const withSingleBlanks = (text: string) => text.replace(/\s+/g, ' ').trim()

/** The text in one line, shortened. */
export function excerptOf(text: string): string {
  const line = withSingleBlanks(text)
  return line.length > EXCERPT_LENGTH ? `${line.slice(0, EXCERPT_LENGTH - 3)}…` : line
}

/** The elements between a node and the one around it, both left out. */
export function elementsBetween(node: Node, around: Element): Element[] {
  const between: Element[] = []
  for (let element = node.parentElement; element && element !== around; element = element.parentElement) {
    between.push(element)
  }
  return between
}

export const isPositioned = (element: Element): boolean => /absolute|fixed/.test(getComputedStyle(element).position)
export const isDisplayed = (element: Element): boolean => getComputedStyle(element).display !== 'none'

/** The text nodes that hold more than blanks. */
export function textNodesIn(element: Element): Text[] {
  const nodes: Text[] = []
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) {
    const node = walker.currentNode as Text
    if (node.data.trim()) nodes.push(node)
  }
  return nodes
}
