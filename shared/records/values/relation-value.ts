import { distinctIds, filledOr, textOr } from '@quendal/data/stored-values'
import { isRelation, type TableField } from '@quendal/data/types'
import { isUuid } from '@quendal/kit/format'
import { fieldOf } from '@quendal/kit/unknown-value'

export type RowId = string

export const isRowId = (value: unknown): value is RowId => isUuid(value)

/** A record of any type, named by the type's token. */
export interface RecordLink {
  readonly token: string
  readonly id: string
}

/** A relation to one table stores ids; one that may point at several types stores links. */
export type RelationValue = string | RecordLink | readonly (string | RecordLink)[] | null

/** The type of a row of an organization's own table. */
export const DEFAULT_RELATION_TOKEN = 'record'

/** The types that a relation may point at. None for a relation to one table. */
export const linkTokensOf = (field: Partial<TableField>) =>
  distinctIds(field.config?.allowed_types ?? field.allowed_types)

const itemsOf = (value: unknown): unknown[] => [value ?? []].flat()

export function linksOf(value: unknown): RecordLink[] {
  return itemsOf(value).flatMap((item) => {
    const id = filledOr(textOr(item, fieldOf(item, 'id')), undefined)
    return id ? { token: filledOr(fieldOf(item, 'token'), DEFAULT_RELATION_TOKEN), id } : []
  })
}

export const relationIdsOf = (value: unknown) => distinctIds(linksOf(value).map(({ id }) => id))

/** The keys in the value of a choice field, whether it has one choice or several. */
export const chosenKeys = (value: unknown) => distinctIds(itemsOf(value))

/**
 * Turns a value that a page writes into the form that its column stores: a link, which was read with its label, becomes
 * an id or a bare link. A value that is not made of links stays as it is, and the store refuses it with a reason.
 */
export function storedValueOf(field: Partial<TableField>, value: unknown): unknown {
  const links = linksOf(value)
  if (!isRelation(field) || value === null || links.length !== itemsOf(value).length) return value
  const [onlyToken, ...otherTokens] = linkTokensOf(field)
  const stored = links.map(({ token, id }) => {
    if (!onlyToken) return id
    return { token: token === DEFAULT_RELATION_TOKEN && otherTokens.length === 0 ? onlyToken : token, id }
  })
  return field.multi || stored.length > 1 ? stored : (stored[0] ?? null)
}
