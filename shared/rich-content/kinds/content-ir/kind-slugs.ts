import { formatText, isLowerCaseUuid } from '@quendal/kit/format'

/** The kinds of the organizations' own tables are named after the tables' ids. */
export const TABLE_KIND_PREFIX = 'table:'

export const isTableKindSlug = (kind: unknown): kind is string =>
  typeof kind === 'string' &&
  kind.startsWith(TABLE_KIND_PREFIX) &&
  isLowerCaseUuid(kind.slice(TABLE_KIND_PREFIX.length))

export const titleCaseLabel = (slug: string): string => formatText(slug, { textCase: 'title' })
