import { useState } from 'react'

/**
 * The host's hook, or the fallback when the host has none. The choice of the first draw holds for the component's
 * life: another hook in its place would break the order of hooks.
 */
export function useHostHook<Hook>(getter: () => Hook | null | undefined, fallback: Hook): Hook {
  return useState(() => getter() ?? fallback)[0]
}

/** What the host's hook answers to these arguments. The hook is chosen at the first draw, as above. */
export function useHostHookResult<Args extends readonly unknown[], Result>(
  getter: () => (...args: Args) => Result,
  ...args: Args
): Result {
  const [useChosen] = useState(() => getter())
  return useChosen(...args)
}
