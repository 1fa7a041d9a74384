import type { StoredPageNode } from '@quendal/code-runtime/stored-page'
import { isFreeAttribute } from '@quendal/code-runtime/stored-page/reserved-names'
import type { ReactNode } from 'react'
import type { DrawContext } from './draw-context'
import { storedSourceAttributes } from './source-attributes'

export interface PrimitiveDrawing {
  readonly node: Extract<StoredPageNode, { t: 'prim' }>
  readonly context: DrawContext
  readonly kids: ReactNode[]
}

export const textProp = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined)

/** What a link says of itself when it opens the system's browser, unless the page's own code says something else. */
export const browserRemark = (address: unknown, { parts }: DrawContext): string | undefined =>
  typeof address === 'string' && parts.opensBrowser?.(address) ? 'Opens in your browser' : undefined

/** What every part carries: its class, the page file's own attributes, and for an editor its place in the file. */
export function marksOf({ node: { name, cls, props, src } }: PrimitiveDrawing) {
  const own = Object.entries(props).filter(([attribute]) => isFreeAttribute(attribute))
  return {
    ...Object.fromEntries(own.filter(([, value]) => ['string', 'number', 'boolean'].includes(typeof value))),
    'data-orvek-primitive': cls,
    ...storedSourceAttributes(name, src),
  }
}
