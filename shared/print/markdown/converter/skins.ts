/** The application prints documents. An article fills a page by itself, for hosts that ask for one. */
export type SkinName = 'document' | 'article'

/** The classes of a skin. An empty one means no class. */
export interface SkinClasses {
  readonly skin: SkinName
  readonly table: string
  readonly thead: string
  readonly tbody: string
  readonly tr: string
  readonly th: string
  readonly td: string
  readonly ul: string
  readonly ol: string
  readonly ulNested: string
  readonly olNested: string
  readonly li: string
  readonly hr: string
  readonly strong: string
  readonly em: string
  readonly del: string
  readonly inlineCode: string
  readonly blockquote: string
}

/** Knows only classes of its own, so that a page can show it among other things. */
export const DOCUMENT_CLASSES: SkinClasses = {
  skin: 'document',
  table: 'orvek-table',
  thead: 'orvek-table-head',
  tbody: 'orvek-table-body',
  tr: 'orvek-table-row',
  th: 'orvek-table-header',
  td: 'orvek-table-cell',
  ul: 'orvek-list orvek-bullet-list',
  ol: 'orvek-list orvek-numbered-list',
  ulNested: 'orvek-list orvek-bullet-list orvek-nested-list',
  olNested: 'orvek-list orvek-numbered-list orvek-nested-list',
  li: 'orvek-list-item',
  hr: 'orvek-hr',
  strong: 'orvek-strong',
  em: 'orvek-em',
  del: 'orvek-del',
  inlineCode: 'orvek-inline-code',
  blockquote: 'orvek-blockquote',
}

/** Plain elements, for a page of its own. */
export const ARTICLE_CLASSES: SkinClasses = {
  skin: 'article',
  table: 'print-table',
  thead: '',
  tbody: '',
  tr: '',
  th: '',
  td: '',
  ul: '',
  ol: '',
  ulNested: '',
  olNested: '',
  li: '',
  hr: '',
  strong: '',
  em: '',
  del: '',
  inlineCode: 'inline-code',
  blockquote: '',
}
