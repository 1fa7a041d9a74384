import { PAGE_BREAK_CLASS } from '@quendal/rich-content/page-breaks'

const hasClass = (node: Node | null, name: string) =>
  Boolean((node as Partial<Element> | null)?.classList?.contains(name))

const isContent = (node: Node) =>
  node.nodeType === Node.ELEMENT_NODE || (node.nodeType === Node.TEXT_NODE && Boolean(node.textContent?.trim()))

/** What stands on each page. Breaks at the start, or one after another, make no empty one. */
function nodesOfPages(nodes: Iterable<Node>): readonly Node[][] {
  let page: Node[] = []
  const pages = [page]
  for (const node of nodes) {
    if (!hasClass(node, PAGE_BREAK_CLASS)) page.push(node)
    else if (page.some(isContent)) {
      page = []
      pages.push(page)
    }
  }
  return pages.length > 1 && !page.some(isContent) ? pages.slice(0, -1) : pages
}

/** Cuts a text into pages that each have its sheet. The host holds the sheet, and the content behind it. */
export function splitPages(host: HTMLElement): HTMLElement[] {
  const [sheet, content] = host.children
  if (!sheet || !content) return [host]
  const inner = content.firstElementChild
  const wrappers = hasClass(inner, 'orvek-content-container') ? [content, inner as Element] : [content]
  const split = wrappers.at(-1) as Element
  if (![...split.children].some((child) => hasClass(child, PAGE_BREAK_CLASS))) return [host]

  return nodesOfPages([...split.childNodes]).map((nodes) => {
    const page = host.cloneNode(false) as HTMLElement
    page.append(sheet.cloneNode(true))
    let innermost: Element = page
    for (const wrapper of wrappers) {
      const shell = wrapper.cloneNode(false) as Element
      innermost.append(shell)
      innermost = shell
    }
    innermost.append(...nodes)
    return page
  })
}
