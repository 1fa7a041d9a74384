/*
 * Finds a picture's address: the block's own src first, then the first markdown image in the
 * content, then content that is an address as a whole.
 */
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import type { Block } from '../../host/block'

const MARKDOWN_IMAGE = /!\[([^\]\n]*)\]\(\s*(?:<([^<>\n]+)>|([^\s()]+(?:\([^\s()]*\)[^\s()]*)*))/
/**
 * "/a.png" passes, but "//host/a.png" doesn't, as a second slash is refused.
 */
const ADDRESS = /^(?:https?:\/\/|\/(?!\/)|data:image\/|blob:)\S+$/i

/** Where a block's picture lies, and what it shows in words. */
export function imageOf({ src, alt, content }: Block): { readonly src?: string; readonly alt?: string } {
  if (src) return { src, alt }
  const text = stringOrEmpty(content).trim()
  const [, words, bracketed, plain] = MARKDOWN_IMAGE.exec(text) ?? []
  const address = bracketed ?? plain ?? (ADDRESS.test(text) ? text : undefined)
  return { src: address, alt: alt || words || undefined }
}
