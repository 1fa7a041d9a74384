import { startTransition, useDeferredValue, useEffect, useState } from 'react'
import { isDocumentStreaming, whenDocumentSettled } from './document-settled'

/**
 * Answers the first value until the document has settled, and then the current one. A provider that changed its value
 * earlier would make React throw away the streamed parts below it that it has yet to take over.
 */
export function useHydrationSettledValue<Value>(value: Value): Value {
  const [first] = useState(() => value)
  const [wasSettled] = useState(() => !isDocumentStreaming())
  const [isSettled, setSettled] = useState(wasSettled)
  useEffect(() => {
    if (!wasSettled) return whenDocumentSettled(() => startTransition(() => setSettled(true)))
  }, [wasSettled])
  const late = useDeferredValue(isSettled ? value : first)
  return wasSettled ? value : late
}
