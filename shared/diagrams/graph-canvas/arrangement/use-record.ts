import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useCallback, useState } from 'react'
import { keepChange, type RecordChange } from './changes'
import { readArrangementRecord } from './read-record'
import type { ArrangementRecord, ArrangementStore } from './record'

export interface RecordOptions {
  /** Without a store, the arrangement lasts as long as the canvas. */
  readonly store: ArrangementStore | undefined
  /** Which graph the store holds. */
  readonly storeKey: string | undefined
  isOffered(arrangement: string): boolean
  readonly defaultArrangement: string
}

/** What is kept of an arrangement, and how to change it. Another key begins anew with what is kept under it. */
export function useArrangementRecord({ store, storeKey, isOffered, defaultArrangement }: RecordOptions): {
  readonly record: ArrangementRecord
  change(change: RecordChange): void
} {
  const read = () => readArrangementRecord(store?.read(), isOffered, defaultArrangement)
  const [state, setState] = useState(() => ({ storeKey, record: read() }))
  let { record } = state
  if (state.storeKey !== storeKey) {
    record = read()
    setState({ storeKey, record })
  }
  const latest = useLatestRef({ store, storeKey, defaultArrangement })
  const change = useCallback(
    (make: RecordChange) => {
      const { store: current, storeKey: key, defaultArrangement: byDefault } = latest.current
      if (current) keepChange(current, make, byDefault)
      setState((last) => (last.storeKey === key ? { ...last, record: make(last.record) } : last))
    },
    [latest],
  )
  return { record, change }
}
