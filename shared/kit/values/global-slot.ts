/** `quendal.<area>.<name>` for ordinary slots; `@quendal/<package>…` for the shared context objects of a package. */
export type GlobalSlotKey = `quendal.${string}.${string}` | `@quendal/${string}`

/**
 * The one value of this page (or process) under the key, made on the first read. A page can hold several
 * copies of a module, each with variables of its own, so what must exist once is kept on the global object.
 */
export function globalSlot<Value>(key: GlobalSlotKey, create: () => Value): Value {
  const slots = globalThis as Record<symbol, Value | undefined>
  const slot = Symbol.for(key)
  slots[slot] ??= create()
  return slots[slot]
}
