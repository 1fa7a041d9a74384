import { useEffect, useState } from 'react'
import { PendingReloads } from './pending-reloads'

/**
 * Reloads one part in place. A reader reads whenever `key` changes, and calls `settle(key, error?)` when that read
 * has ended or was called off. `reload` raises the key; its promise ends with that read, so a button can show it.
 */
export function useReloadKey() {
  const [key, setKey] = useState(0)
  const [controls] = useState(() => {
    const reloads = new PendingReloads()
    return {
      reload(): Promise<void> {
        const { key, ended } = reloads.begin()
        setKey(key)
        return ended
      },
      settle: (key: number, error?: unknown): void => reloads.settle(key, error),
    }
  })
  useEffect(() => () => controls.settle(Number.POSITIVE_INFINITY), [controls])
  return { key, ...controls }
}
