import { codeAsItRuns } from '@quendal/kit/code-as-it-runs'
import { RTL_SCRIPT } from '@quendal/kit/text-direction'
import { withNumbersInOrder } from '@quendal/kit/written-number/whole-numbers'
import type { Element, ElementContent, Properties, Root, RootContent } from 'hast'
import { INCOMPLETE_IMAGE_PLACEHOLDER } from 'remend'
import { URL_ATTRIBUTES, type UrlTransform } from './address-rules'

/**
 * What a link may go around. Code, quotes, tasks and all else with buttons of its own stay out of it: whoever pressed "Copy"
 * there would also open the link.
 */
const WITHIN_LINKS = new Set(
  `a abbr b br code del em figcaption figure h1 h2 h3 h4 h5 h6 i img ins kbd li mark ol p s small span strong sub sup u ul
  orvek-cite orvek-variable orvek-xref`.split(/\s+/),
)

/** A page that nests deeper than this can end the process that lays it out. */
const DEEPEST = 200

const hasClass = ({ properties: { className } }: Element, name: string) =>
  Array.isArray(className) && className.includes(name)

function mayBeInLink(element: ElementContent): boolean {
  // A formula in a line has no buttons, but elements of many names.
  if (element.type !== 'element' || hasClass(element, 'katex')) return true
  const isAllowed = WITHIN_LINKS.has(element.tagName) && !hasClass(element, 'katex-display')
  return isAllowed && element.children.every(mayBeInLink)
}

interface FinishOptions extends GivenOptions {
  /** Numbers with blanks in them would fall apart. */
  readonly hasRtl: boolean
  readonly isCode?: boolean
}

interface GivenOptions {
  readonly source: string
  readonly urlTransform: UrlTransform
  /** A link whose address is refused shows as it is written, instead of as its words alone. */
  readonly refusedLinksAsSource: boolean
}

/**
 * The last step before a tree is drawn: HTML that nothing has read becomes text, and each address goes through the rules.
 */
export function finishHtml(tree: Root, options: GivenOptions): Root {
  return { ...tree, children: finished(tree.children, { ...options, hasRtl: RTL_SCRIPT.test(options.source) }, 1) }
}

function finished<Child extends RootContent>(
  children: readonly Child[],
  options: FinishOptions,
  depth: number,
): Child[] {
  if (depth > DEEPEST) throw new RangeError(`The text nests more than ${DEEPEST} levels deep.`)
  return children.flatMap((child): Child[] => {
    if (child.type === 'raw') return [{ type: 'text', value: child.value, position: child.position } as Child]
    if (child.type === 'text' && options.isCode) return [{ ...child, value: codeAsItRuns(child.value) }]
    if (child.type === 'text' && options.hasRtl) return [{ ...child, value: withNumbersInOrder(child.value, true) }]
    if (child.type !== 'element') return [child]
    const element = finishedElement(child, options, depth)
    return element ? [element as Child] : []
  })
}

function finishedElement(element: Element, options: FinishOptions, depth: number): ElementContent | undefined {
  const { source, urlTransform, refusedLinksAsSource } = options
  // A picture of which only the words have come.
  if (element.tagName === 'img' && element.properties.src === INCOMPLETE_IMAGE_PLACEHOLDER) return undefined

  const properties: Record<string, Properties[string]> = { ...element.properties }
  for (const attribute of URL_ATTRIBUTES) {
    if (properties[attribute] === undefined || properties[attribute] === null) continue
    properties[attribute] = urlTransform(String(properties[attribute] || ''), attribute, element)
  }
  const isRefused = element.tagName === 'a' && properties.href === ''
  const start = element.position?.start.offset
  const end = element.position?.end.offset
  if (isRefused && refusedLinksAsSource && start !== undefined && end !== undefined) {
    return { type: 'text', value: source.slice(start, end), position: element.position }
  }
  const isPlain = isRefused || (element.tagName === 'a' && !element.children.every(mayBeInLink))
  if (isPlain) delete properties.href
  const inside = element.tagName === 'code' ? { ...options, isCode: true } : options
  const children = finished(element.children, inside, depth + 1)
  return { ...element, ...(isPlain && { tagName: 'span' }), properties, children }
}
