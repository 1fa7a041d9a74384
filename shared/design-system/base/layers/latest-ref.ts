import { type RefObject, useInsertionEffect, useRef } from 'react'

/** Holds the value of the latest render, from before any layout effect of that render on. */
export function useLatestRef<Value>(value: Value): RefObject<Value> {
  const valueRef = useRef(value)
  useHoldLatest(valueRef, value)
  return valueRef
}

export function HoldLatestRef<Value>({ valueRef, value }: { valueRef: RefObject<Value>; value: Value }): null {
  useHoldLatest(valueRef, value)
  return null
}

function useHoldLatest<Value>(valueRef: RefObject<Value>, value: Value): void {
  useInsertionEffect(() => {
    valueRef.current = value
  })
}
