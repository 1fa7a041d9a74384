/** The last words that a page says before that place, such as the name of whom a field is about. */
export function wordsBefore(place: Element | null, most: number): string {
  if (!place) return ''
  const page = place.ownerDocument
  const texts = page.createTreeWalker(page.body, NodeFilter.SHOW_TEXT)
  texts.currentNode = place
  let said = ''
  while (said.length < most && texts.previousNode()) {
    const { parentElement: around, textContent: text } = texts.currentNode
    if (!around?.closest('script, style, textarea')) said = `${text?.trim()} ${said}`.trim()
  }
  return said.slice(-most)
}
