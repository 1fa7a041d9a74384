/**
 * The last words that a page says before that place, such as the name of whom a field is about; none that stand ahead of `behind`.
 * It travels into framed pages as text, and so uses nothing around it.
 */
export function wordsBefore(place: Element | null, behind?: Element, most = 100): string {
  if (!place) return ''
  const page = place.ownerDocument
  const texts = page.createTreeWalker(page.body, NodeFilter.SHOW_TEXT)
  texts.currentNode = place
  let said = ''
  while (said.length < most && texts.previousNode()) {
    const { parentElement: around, textContent: text } = texts.currentNode
    if (behind && behind.compareDocumentPosition(texts.currentNode) & Node.DOCUMENT_POSITION_PRECEDING) break
    if (!around?.closest('script, style, textarea')) said = `${text?.trim()} ${said}`.trim()
  }
  return said.slice(-most)
}
