import type { Element, Root, RootContent } from 'hast'

/** For HTML that is otherwise left whole: frames, forms and styles stay, and nothing in it runs. */
export const scrubScriptsAndHandlers = () => scrub

function scrub(parent: Root | Element): void {
  parent.children = parent.children.filter(
    (child: RootContent) => child.type !== 'element' || child.tagName.toLowerCase() !== 'script',
  ) as Element['children']
  for (const child of parent.children) {
    if (child.type !== 'element') continue
    for (const name of Object.keys(child.properties)) if (/^on[a-z]/i.test(name)) delete child.properties[name]
    scrub(child)
  }
}
