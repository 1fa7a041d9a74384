import { onPersonChange } from '@quendal/auth/custody'
import { useSyncExternalStore } from 'react'
import { readCache } from './read-cache'

/** Another number for each person who takes over the page. What a component holds of the store is for one of them. */
export const usePagePerson = (): number => useSyncExternalStore(onPersonChange, () => readCache().person)
