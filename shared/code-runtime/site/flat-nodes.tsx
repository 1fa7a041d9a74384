/*
 * Turns the plain nodes that the interpreter answers into React elements. `drawFlatNodes` and
 * `drawFlatNode` walk the tree, and `drawElement` and `drawPart` call back into them for children,
 * with the file's own `parts` handed down all the way. Whatever can't be drawn becomes a
 * `StandNote` in its place, so its siblings still appear. `FlatIslandView` starts the same walk
 * from a single part and puts the site data and the action runner in context around it.
 */
import { messageOf } from '@quendal/kit/message-of'
import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord, isRecord } from '@quendal/kit/unknown-value'
import { type ComponentType, createElement, Fragment, type ReactNode } from 'react'
import { type DrawnProps, type StoredPageNode, safeStoredElementProps } from '../stored-page'
import { SITE_PARTS, type SiteParts } from './parts'
import { type SiteActionRunner, SiteActionsContext, SiteDataContext, type SiteValue } from './site-data'
import { StandNote } from './stand-note'

/** They take no children. */
const VOID_TAGS: readonly string[] = ['area', 'br', 'col', 'hr', 'img', 'input', 'source', 'track', 'wbr']

/** Draws what the interpreter answered. `parts` are those of the file's own browser code. */
export function drawFlatNodes(nodes: readonly StoredPageNode[], parts: SiteParts): ReactNode {
  return nodes.map((node, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: The nodes have no names; each is what stands at its position.
    <Fragment key={index}>{drawFlatNode(node, parts)}</Fragment>
  ))
}

function drawFlatNode(node: StoredPageNode, parts: SiteParts): ReactNode {
  switch (node.t) {
    case 'text':
      return node.v
    case 'stand':
      return <StandNote>{node.msg}</StandNote>
    case 'el':
      return drawElement(node.tag, node.props, node.kids, parts)
    case 'prim':
      // `prim` names are looked up among the site's parts and `client` names among the file's own.
      // Only own keys count, so a node named `toString` finds no part and ends as a note.
      return drawPart(ownValue(SITE_PARTS, node.name), node, parts)
    case 'client':
      return drawPart(ownValue(parts, node.name), node, parts)
  }
}

function drawElement(tag: string, given: DrawnProps, kids: readonly StoredPageNode[], parts: SiteParts): ReactNode {
  let safe: DrawnProps
  try {
    // This throws for a tag it refuses. The note then stands for the whole element, and its
    // children aren't drawn.
    safe = safeStoredElementProps(tag, given)
  } catch (refusal) {
    return <StandNote>{messageOf(refusal)}</StandNote>
  }
  // Null and false values are left out altogether: `{ hidden: false }` on a link gives a bare
  // `<a>`.
  const props = Object.fromEntries(
    Object.entries(safe).filter(([name, value]) => {
      // A key among spread properties would replace ours.
      return name !== 'key' && value !== null && value !== false
    }),
  )
  // React throws when a void element such as `br` is given children, so any that the node carries
  // are dropped.
  if (VOID_TAGS.includes(tag) || kids.length === 0) return createElement(tag, props)
  return createElement(tag, props, drawFlatNodes(kids, parts))
}

interface FlatPart {
  readonly name?: string
  readonly props?: unknown
  readonly kids?: unknown
}

function drawPart(Part: ComponentType | undefined, { name, props, kids }: FlatPart, parts: SiteParts): ReactNode {
  if (!Part) return <StandNote>{`<${name ?? '?'}> is not in this file`}</StandNote>
  const given = isRecord(props) ? (fromFlat(props, parts) as Record<string, unknown>) : {}
  const children = Array.isArray(kids) && kids.length > 0 ? drawFlatNodes(kids, parts) : undefined
  // Children are passed only if there are some. An explicit undefined as third argument would
  // overwrite a `children` property that came with `given`.
  return createElement(Part, given, ...(children === undefined ? [] : [children]))
}

/** Properties as the part gets them: the elements among them are drawn again. */
function fromFlat(value: unknown, parts: SiteParts): unknown {
  if (Array.isArray(value)) return value.map((item) => fromFlat(item, parts))
  if (!isPlainRecord(value)) return value
  // A record such as `{ __flat: [{ t: 'text', v: 'two' }] }` stands for drawn content and becomes
  // nodes. Other plain records and arrays are searched through to any depth, and remaining values
  // pass unchanged.
  const nodes = ownValue(value, '__flat')
  if (Array.isArray(nodes)) return drawFlatNodes(nodes, parts)
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, fromFlat(item, parts)]))
}

interface FlatIslandViewProps {
  /** Its `part`, `props`, `kids` and `site`. */
  data: unknown
  parts: SiteParts
  runAction?: SiteActionRunner
}

/** A part of a file's browser code, drawn again from plain data. */
export function FlatIslandView({ data, parts, runAction }: FlatIslandViewProps) {
  // Data that is no record leaves every field undefined, so null is drawn as the note `<?> is not
  // in this file`.
  const { part, props, kids, site }: Record<string, SiteValue> = isRecord(data) ? data : {}
  const name = typeof part === 'string' && part ? part : undefined
  return (
    <SiteActionsContext value={typeof runAction === 'function' ? runAction : undefined}>
      <SiteDataContext value={isRecord(site) ? site : {}}>
        {drawPart(ownValue(parts, name), { name, props, kids }, parts)}
      </SiteDataContext>
    </SiteActionsContext>
  )
}
