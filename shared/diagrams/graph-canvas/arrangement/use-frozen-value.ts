import { sameValue } from '@quendal/diagrams/layouts/node-facts'
import { useState } from 'react'

/** The value that `take` gave when the key was new. While `isOpen`, it is taken again at each drawing. */
export function useFrozenValue<Value>(key: string, take: () => Value, isOpen: boolean): Value {
  const [taken, setTaken] = useState(() => ({ key, value: take() }))
  if (taken.key === key && !isOpen) return taken.value
  const value = take()
  if (taken.key === key && sameValue(taken.value, value)) return taken.value
  setTaken({ key, value })
  return value
}
