import type { PageDocument, PageElement } from '../../pages/page-window'

export type Styles = Readonly<Record<string, string>>

/** Styles are set one by one: the content policy of the shell's pages refuses style attributes and elements. */
export function styledElement(document: PageDocument, tag: string, styles: Styles, text = ''): PageElement {
  const element = document.createElement(tag)
  for (const [name, value] of Object.entries(styles)) element.style.setProperty(name, value)
  element.textContent = text
  return element
}
