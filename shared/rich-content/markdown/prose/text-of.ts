/*
 * Collects the text of React children, depth first. An element counts by its `children` prop, not
 * by what its component would render.
 */
import { isText } from '@quendal/design-system/children'
import { isValidElement, type ReactNode } from 'react'

/** What drawn children say, without their markup. */
export function textOf(children: ReactNode): string {
  if (isText(children)) return String(children)
  if (Array.isArray(children)) return children.map(textOf).join('')
  return isValidElement<{ children?: ReactNode }>(children) ? textOf(children.props.children) : ''
}
