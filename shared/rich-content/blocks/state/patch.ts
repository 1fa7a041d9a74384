import { isPlainRecord, jsonOf } from '@quendal/kit/unknown-value'

/** What turns the saved state into the new one: only the keys that differ, null for those that are gone. */
export function patchOf(saved: unknown, next: unknown): unknown {
  if (!isPlainRecord(saved) || !isPlainRecord(next)) return next ?? null
  const gone = Object.keys(saved).filter((key) => !Object.hasOwn(next, key))
  const changed = Object.entries(next).filter(
    ([key, value]) => !Object.hasOwn(saved, key) || jsonOf(saved[key]) !== jsonOf(value),
  )
  return Object.fromEntries([...gone.map((key) => [key, null]), ...changed.map(([key, value]) => [key, value ?? null])])
}

/** The saved state after a patch that got no answer: nobody knows its keys any more, so the next patch has all of them. */
export function withoutKnowing(saved: unknown, patch: unknown): unknown {
  if (!isPlainRecord(saved) || !isPlainRecord(patch)) return saved
  return { ...saved, ...Object.fromEntries(Object.keys(patch).map((key) => [key, undefined])) }
}
