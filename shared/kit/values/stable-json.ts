import { isPlainRecord } from './unknown-value'

const withSortedKeys = (_key: string, value: unknown) =>
  isPlainRecord(value)
    ? Object.fromEntries(Object.entries(value).toSorted(([one], [other]) => (one < other ? -1 : 1)))
    : value

/** JSON for keys: equal values give equal texts, in whatever order their members stand. */
export const stableJson = (value: unknown): string => JSON.stringify(value, withSortedKeys)
