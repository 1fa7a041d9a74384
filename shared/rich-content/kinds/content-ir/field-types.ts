/*
 * Names the scalar types of fields and maps list types such as `number[]` to the type of their
 * items.
 */
import { ownValue } from '@quendal/kit/own-value'

export const SCALAR_TYPES = ['string', 'number', 'boolean'] as const

export type ScalarType = (typeof SCALAR_TYPES)[number]

const SCALAR_ITEMS: Readonly<Record<string, ScalarType>> = {
  'string[]': 'string',
  'number[]': 'number',
  'boolean[]': 'boolean',
}

export const isScalarArrayType = (type: string): boolean => Object.hasOwn(SCALAR_ITEMS, type)

/**
 * Anything outside the table counts as a string, so `json[]` gives `string` too.
 */
export const scalarArrayItemType = (type: string): ScalarType => ownValue(SCALAR_ITEMS, type) ?? 'string'

/** Whether the field takes any JSON value, or a list of them. */
export const isJsonFieldType = ({ type }: { readonly type: string }): boolean => type === 'json' || type === 'json[]'
