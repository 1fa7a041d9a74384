import { escapeHtml } from '@quendal/kit/escape-html'
import { mayLoadImage } from '@quendal/rich-content/media/shown-images'
import type { DocumentTree } from '../tree/document-tree'
import { safeUrl } from './safe-url'

export interface RenderContext {
  readonly tree: DocumentTree
  /** Loaded pictures by their addresses; nothing for one that was left out. */
  readonly images?: ReadonlyMap<string, { readonly dataUrl: string } | null | undefined>
  /** The address to write for a picture, or nothing to write none. */
  readonly srcFor?: (address: string) => string | null | undefined
  /** The address that leads to an element, where that isn't in the same file. */
  readonly hrefFor?: (id: string) => string
  /** The address that a link in the text leads to, or nothing to write its words alone. */
  readonly linkFor?: (address: string) => string | undefined
  /** What is written stands in a link, which can hold no other. */
  readonly isLinked?: boolean
  /** What is written stands in a block that begins at the right, where code must not. */
  readonly isFromRight?: boolean
  /** Formulas by their `mathKey`, for readers that know no MathML. */
  readonly formulas?: ReadonlyMap<string, string>
  /** Elements without content are closed, as XML wants it. */
  readonly xhtml?: boolean
}

/** Attributes of an element, without those that have no value. */
export const attributes = (values: Readonly<Record<string, string | undefined>>): string =>
  Object.entries(values)
    .map(([name, value]) => (value === undefined ? '' : ` ${name}="${escapeHtml(value)}"`))
    .join('')

/** An element that can have no content. */
export const emptyElement = (
  { xhtml }: Pick<RenderContext, 'xhtml'>,
  name: string,
  values: Readonly<Record<string, string | undefined>> = {},
): string => `<${name}${attributes(values)}${xhtml ? '/' : ''}>`

export function imageSource(address: string, { srcFor, images }: RenderContext): string | undefined {
  if (srcFor) return safeUrl(srcFor(address) ?? '')
  return images?.get(address)?.dataUrl ?? (mayLoadImage(address) ? safeUrl(address) : undefined)
}

/** An id may hold signs that end an address, or mean something else there. */
export const hrefTo = (id: string, { hrefFor }: Pick<RenderContext, 'hrefFor'>): string =>
  hrefFor ? hrefFor(id) : `#${encodeURI(id).replaceAll('#', '%23')}`
