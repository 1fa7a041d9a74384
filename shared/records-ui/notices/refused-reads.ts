import { globalSlot } from '@quendal/kit/global-slot'
import type { RecordsError, RecordsResult } from '@quendal/records'
import { useCallback, useEffect } from 'react'
import { refusalLineText } from '../refusals'

export interface RefusedRead {
  /** Which read of the screen. */
  readonly key: string
  readonly error: RecordsError
  retry(): unknown
}

/** What a screen could not read besides its main content. A dock that lists them together listens here. */
export interface RefusedReads {
  list: readonly RefusedRead[]
  readonly docks: Set<() => void>
}

export const refusedReads = (): RefusedReads =>
  globalSlot('quendal.records-ui.refused-reads', () => ({ list: [], docks: new Set() }))

function replace(key: string, refused?: RefusedRead): void {
  const reads = refusedReads()
  const others = reads.list.filter((one) => one.key !== key)
  if (!refused && others.length === reads.list.length) return
  reads.list = refused ? [...others, refused] : others
  for (const tell of [...reads.docks]) tell()
}

/** Keeps the refusal of one of a screen's reads for as long as the component shows and the read hasn't succeeded. */
export function useRefusedReads(key: string) {
  useEffect(() => () => replace(key), [key])
  const take = useCallback(
    (result: RecordsResult<unknown>, retry: () => unknown): boolean => {
      if (result.ok) {
        replace(key)
        return true
      }
      const { error } = result
      replace(key, { key, error, retry })
      if (refusedReads().docks.size === 0) {
        console.error(`[records-ui] a read the screen needs was refused (${key}): ${refusalLineText(error)}`)
      }
      return false
    },
    [key],
  )
  return { take }
}
