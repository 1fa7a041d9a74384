// Each person's own style of diagrams, for the application's record of hooks. The page's storage keeps it.

import { createListeners } from '@quendal/kit/listeners'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { useHostUser } from '@quendal/rich-content/blocks/app-bindings/people'
import { useMemo, useSyncExternalStore } from 'react'
import { type MermaidStyle, styleIn } from './runtime/style'

const changes = createListeners('[MermaidBlock] a diagram could not be told of the new default style')

const keyOf = (personId: string) => `orvek:client:mermaid-style:${personId}`

/** Hears of changes in other windows too. */
function subscribe(listener: () => void): () => void {
  const stop = changes.subscribe(listener)
  window.addEventListener('storage', listener)
  return () => {
    stop()
    window.removeEventListener('storage', listener)
  }
}

const usePersonKey = () => keyOf(useHostUser()?.id ?? '')

export function useMermaidPreferences(): Partial<MermaidStyle> {
  const key = usePersonKey()
  // Texts can be compared, and so the same style stays the same object.
  const kept = useSyncExternalStore(
    subscribe,
    () => pageStorage('localStorage')?.getItem(key) ?? '',
    () => '',
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is stored is read again when its text has changed.
  return useMemo(() => styleIn(storedJson(pageStorage('localStorage'), key)), [key, kept])
}

export function useSetMermaidPreferences(): (style: Readonly<Partial<Record<keyof MermaidStyle, string>>>) => void {
  const key = usePersonKey()
  return (style) => {
    const storage = pageStorage('localStorage')
    if (!storage) throw new Error('This page may not store anything.')
    storage.setItem(key, JSON.stringify(styleIn(style)))
    changes.tell()
  }
}
