import { useState } from 'react'

/**
 * The host's hook, or the fallback when the host has none. The choice of the first draw holds for the component's
 * life: another hook in its place would break the order of hooks.
 */
export function useHostHook<Hook>(getter: () => Hook | null | undefined, fallback: Hook): Hook {
  return useState(() => getter() ?? fallback)[0]
}
