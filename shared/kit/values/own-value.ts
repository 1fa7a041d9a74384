/**
 * What the record itself holds under a name that came from outside. A plain `record[key]` would also find
 * `toString`, `constructor` and the rest of the prototype.
 */
export function ownValue<Value>(
  record: { readonly [key: string]: Value },
  key: string | null | undefined,
): Value | undefined {
  // A list of one name would be taken for that name, and pass whoever looks for the name itself.
  return typeof key === 'string' && Object.hasOwn(record, key) ? record[key] : undefined
}
