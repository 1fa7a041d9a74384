import { type Ref, type RefCallback, useMemo } from 'react'

type AnyRef<Value> = Ref<Value> | undefined

/** Hands the value to the reference. The answer takes it back: by the reference's own clean-up, or else with null. */
export function assignRef<Value>(ref: AnyRef<Value>, value: Value | null): () => void {
  if (typeof ref === 'function') {
    const cleanUp = ref(value)
    return typeof cleanUp === 'function' ? cleanUp : () => void ref(null)
  }
  if (ref) ref.current = value
  return () => {
    if (ref) ref.current = null
  }
}

/** One reference that serves them all. */
export function mergeRefs<Value>(...refs: AnyRef<Value>[]): RefCallback<Value> {
  return (value) => {
    const cleanUps = refs.map((ref) => assignRef(ref, value))
    return () => {
      for (const cleanUp of cleanUps) cleanUp()
    }
  }
}

/** `mergeRefs` for a component: while both stay the same, a redraw does not detach and attach them again. */
export function useMergedRefs<Value>(first: AnyRef<Value>, second: AnyRef<Value>): RefCallback<Value> {
  return useMemo(() => mergeRefs(first, second), [first, second])
}
