import { globalSlot } from '@quendal/kit/global-slot'
import { useHydrationSettledValue } from '@quendal/kit/page-hooks'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useEffect, useState, useSyncExternalStore } from 'react'

/** The application's record of the hints that the person has learned. */
export interface FirstUseHintStore {
  readonly learned: readonly string[]
  /** Whether the list has been read. */
  readonly ready: boolean
  learn(id: string): void
}

const StoreContext = sharedContext<FirstUseHintStore | null>('@quendal/design-system/first-use-hints', null)

/** Without a provider, what is learned lasts as long as the page. */
const page = globalSlot('quendal.design-system.learned-hints', () => ({
  learned: new Set<string>(),
  listeners: new Set<() => void>(),
  warned: false,
}))

function subscribe(listener: () => void): () => void {
  page.listeners.add(listener)
  return () => void page.listeners.delete(listener)
}

export function FirstUseHintProvider({ store, children }: { store: FirstUseHintStore; children?: ReactNode }) {
  return <StoreContext value={useHydrationSettledValue(store)}>{children}</StoreContext>
}

export function useFirstUseHint(id: string): { visible: boolean; learn(): void } {
  const store = use(StoreContext)
  const learnedOnPage = useSyncExternalStore(subscribe, () => page.learned.has(id))
  // A store may take its time to say so.
  const [dismissedId, setDismissedId] = useState<string>()

  useEffect(() => {
    if (store || page.warned) return
    page.warned = true
    console.warn('[FirstUseHint] No <FirstUseHintProvider> mounted: learned hints last only until reload.')
  }, [store])

  const learned = store ? store.learned.includes(id) : learnedOnPage
  return {
    visible: (store?.ready ?? true) && !learned && dismissedId !== id,
    learn() {
      setDismissedId(id)
      if (learned) return
      if (store) return store.learn(id)
      page.learned.add(id)
      for (const listener of page.listeners) listener()
    },
  }
}
