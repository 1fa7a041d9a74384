import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useCallback, useEffect, useMemo, useState } from 'react'

type Task<Result> = (signal: AbortSignal) => Promise<Result>

export interface RunLocks {
  busy(key: string): boolean
  /** Nothing, at once, when the key is busy: then the task is not called. */
  run<Result>(key: string, task: Task<Result>): Promise<Result | undefined>
  cancel(key: string): void
}

/** Keeps each run from being started twice, by a second press or from another button of the same key. */
export function useRunLocks(held?: (key: string) => boolean): RunLocks {
  const latestHeld = useLatestRef(held)
  const [busyKeys, setBusyKeys] = useState<ReadonlySet<string>>(new Set())
  const [running] = useState(() => new Map<string, AbortController>())

  useEffect(
    () => () => {
      for (const task of running.values()) task.abort()
      running.clear()
    },
    [running],
  )

  const actions = useMemo(() => {
    const free = (key: string) => setBusyKeys((keys) => new Set([...keys].filter((other) => other !== key)))
    return {
      async run<Result>(key: string, task: Task<Result>): Promise<Result | undefined> {
        if (running.has(key) || latestHeld.current?.(key)) return undefined
        const mine = new AbortController()
        running.set(key, mine)
        setBusyKeys((keys) => new Set([...keys, key]))
        try {
          return await task(mine.signal)
        } finally {
          // A cancelled task may wind down beside a newer one.
          if (running.get(key) === mine) {
            running.delete(key)
            free(key)
          }
        }
      },
      cancel(key: string): void {
        running.get(key)?.abort()
        running.delete(key)
        free(key)
      },
    }
  }, [running, latestHeld])

  return { ...actions, busy: (key) => busyKeys.has(key) || held?.(key) === true }
}

export function useRunLock(held = false) {
  const locks = useRunLocks(() => held)
  const { run, cancel } = locks
  return {
    busy: locks.busy(''),
    run: useCallback(<Result>(task: Task<Result>) => run('', task), [run]),
    cancel: useCallback(() => cancel(''), [cancel]),
  }
}
