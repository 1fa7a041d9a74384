import { stableJson } from '@quendal/kit/stable-json'
import { useState } from 'react'

/** Hosts write their options anew at every draw. The value stays the same object while its text does; functions don't count. */
export function useSameValue<Value>(value: Value): Value {
  const text = stableJson(value)
  const [kept, setKept] = useState({ text, value })
  if (kept.text === text) return kept.value
  setKept({ text, value })
  return value
}
