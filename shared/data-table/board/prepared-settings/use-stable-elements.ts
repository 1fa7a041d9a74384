import { useInsertionEffect, useState } from 'react'
import { sameElementOptions, stabilizeElementOptions } from './stable-elements'

function kept<Tree>(given: Tree) {
  const handlers: Parameters<typeof stabilizeElementOptions>[1] = new Map()
  return { given, handlers, stable: stabilizeElementOptions(given, handlers) }
}

/** The elements as they were drawn before, as long as nothing but the functions in them differs. Those are the latest. */
export function useStableElements<Tree>(given: Tree): Tree {
  const [before, setBefore] = useState(() => kept(given))
  const latest = sameElementOptions(before.given, given)
  const now = latest ? before : kept(given)
  if (now !== before) setBefore(now)
  useInsertionEffect(() => {
    for (const [place, handler] of latest ?? []) before.handlers.set(place, handler)
  })
  return now.stable
}
