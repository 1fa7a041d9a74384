/*
 * Searches React children depth first for an element of one type, going down through elements,
 * portals and iterables until the first match.
 */
import { fieldOf } from '@quendal/kit/unknown-value'
import { isValidElement } from 'react'

const PORTAL = Symbol.for('react.portal')

/** Whether an element of that type is written among the children. What components draw themselves is not seen. */
export function treeContainsComponent(children: unknown, component: unknown): boolean {
  if (typeof children !== 'object' || children === null) return false
  if (isValidElement<{ children?: unknown }>(children)) {
    return children.type === component || treeContainsComponent(children.props.children, component)
  }
  // React doesn't count a portal as a valid element, and it isn't iterable either, so without this
  // step it would end in the error below.
  if (fieldOf(children, '$$typeof') === PORTAL) return treeContainsComponent(fieldOf(children, 'children'), component)
  if (Symbol.iterator in children) {
    return [...(children as Iterable<unknown>)].some((child) => treeContainsComponent(child, component))
  }
  // A plain object or a Date lands here: it is reported and counts as no match.
  console.error(
    `[design-system] treeContainsComponent met an object with the keys {${Object.keys(children).join(', ')}}. ` +
      'React will refuse this value where it is rendered; turn it into text first.',
  )
  return false
}
