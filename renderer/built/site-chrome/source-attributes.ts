import type { NodeSource } from '@quendal/code-runtime/stored-page'

/** Tell the editor which piece of the page file drew an element. */
export const storedSourceAttributes = (tag: string, source: NodeSource | undefined) =>
  source && {
    'data-orvek-source-tag': tag,
    'data-orvek-source-at': source.pos.join(':'),
    'data-orvek-source-in': source.in ?? undefined,
  }
