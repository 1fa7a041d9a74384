import type { DeferredLoader } from '@quendal/design-system/deferred-face/loader'
import { useEffect, useState } from 'react'

/**
 * A module that the field can do without: nothing until it has been wanted and has come. Each time that it is wanted
 * anew, a load that failed is tried again.
 */
export function useOnDemand<Module>(loader: DeferredLoader<Module>, isWanted: boolean): Module | null {
  const [module, setModule] = useState(loader.current)
  useEffect(() => {
    if (!isWanted || module) return
    let isGone = false
    loader.load().then(
      (loaded) => isGone || setModule(() => loaded),
      (error: unknown) => console.error('[writing-field] a part of the field could not load', error),
    )
    return () => {
      isGone = true
    }
  }, [loader, isWanted, module])
  return module
}
