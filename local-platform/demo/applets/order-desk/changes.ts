import type { OrderValues } from './order-fields'

/** What was changed in a form: by field, what had stood there and what does now. */
export type Changes = Readonly<Record<string, { readonly from: unknown; readonly to: unknown }>>

const isSame = (one: unknown, other: unknown) => JSON.stringify(one ?? '') === JSON.stringify(other ?? '')

export const valuesOf = (changes: Changes): OrderValues =>
  Object.fromEntries(Object.entries(changes).map(([field, { to }]) => [field, to]))

/** What is left once these values are saved: what was typed meanwhile. */
export function changesSince(saved: OrderValues, changes: Changes): Changes | undefined {
  const left = Object.entries(changes).flatMap(([field, { from, to }]) => {
    if (!(field in saved)) return [[field, { from, to }]]
    return isSame(saved[field], to) ? [] : [[field, { from: saved[field], to }]]
  })
  return left.length > 0 ? Object.fromEntries(left) : undefined
}

/** The fields in which somebody else has written something else meanwhile. */
export const contestedFields = (changes: Changes, order: OrderValues): string[] =>
  Object.entries(changes).flatMap(([field, { from, to }]) =>
    isSame(order[field], from) || isSame(order[field], to) ? [] : field,
  )
