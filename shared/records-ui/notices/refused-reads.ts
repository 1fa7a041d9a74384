import { globalSlot } from '@quendal/kit/global-slot'
import type { RecordsError, RecordsResult } from '@quendal/records'
import { useCallback, useEffect, useState } from 'react'
import { refusalLineText } from '../refusals'

export interface RefusedRead {
  /** Which read of the screen. */
  readonly key: string
  readonly error: RecordsError
  retry(): unknown
}

/** What a screen could not read besides its main content. A dock that lists them together listens here. */
interface RefusedReads {
  /** Each read once, however many components need it. */
  list: readonly RefusedRead[]
  readonly docks: Set<() => void>
}

interface Held extends RefusedRead {
  /** The component that needs the read. Another one may need the same. */
  readonly holder: object
}

const slot = () =>
  globalSlot('quendal.records-ui.refused-reads', (): RefusedReads & { held: readonly Held[] } => ({
    held: [],
    list: [],
    docks: new Set(),
  }))

export const refusedReads = (): RefusedReads => slot()

function replace(holder: object, refused?: RefusedRead): void {
  const reads = slot()
  const others = reads.held.filter((one) => one.holder !== holder)
  if (!refused && others.length === reads.held.length) return
  reads.held = refused ? [...others, { ...refused, holder }] : others
  reads.list = [...Map.groupBy(reads.held, ({ key }) => key)].flatMap(([key, held]) => {
    const error = held.at(-1)?.error
    return error ? [{ key, error, retry: () => Promise.all(held.map(({ retry }) => retry())) }] : []
  })
  for (const tell of [...reads.docks]) tell()
}

/** Keeps the refusal of one of a screen's reads for as long as the component shows and the read hasn't succeeded. */
export function useRefusedReads(key: string) {
  const [holder] = useState(() => ({}))
  // biome-ignore lint/correctness/useExhaustiveDependencies: a refusal of another key is none of this one's.
  useEffect(() => () => replace(holder), [holder, key])
  const take = useCallback(
    (result: RecordsResult<unknown>, retry: () => unknown): boolean => {
      if (result.ok) {
        replace(holder)
        return true
      }
      const { error } = result
      replace(holder, { key, error, retry })
      if (refusedReads().docks.size === 0) {
        console.error(`[records-ui] a read the screen needs was refused (${key}): ${refusalLineText(error)}`)
      }
      return false
    },
    [holder, key],
  )
  return { take }
}
