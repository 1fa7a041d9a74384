import { useEffect, useEffectEvent } from 'react'
import { lazyModule } from '../lazy'
import { recordTypeForTable } from './record-types'

const REREAD_GAP_MS = 1000

export type ReReadTarget = { readonly recordType: string } | { readonly schema: string; readonly table: string }

const registrations = lazyModule(() => import('./registrations'))

/** The first call of `ask` runs at once. Calls within the gap after it cause one more run when it ends. */
function gateOf(run: () => void) {
  let gap: ReturnType<typeof setTimeout> | undefined
  let isOwed = false
  function ask() {
    isOwed = gap !== undefined
    if (isOwed) return
    gap = setTimeout(() => {
      gap = undefined
      if (isOwed) ask()
    }, REREAD_GAP_MS)
    run()
  }
  return { ask, close: () => clearTimeout(gap) }
}

/** Reloads a list when records of its type change, at most once a second. */
export function useReReadOnChange(target: ReReadTarget, reload: () => unknown): void {
  const key = 'recordType' in target ? `type:${target.recordType}` : `table:${target.schema}.${target.table}`
  const reloadNow = useEffectEvent(reload)
  const findRecordType = useEffectEvent(async () =>
    'recordType' in target ? target.recordType : recordTypeForTable(target.schema, target.table),
  )
  registrations.warm()

  useEffect(() => {
    const gate = gateOf(() => reloadNow())
    let isMounted = true
    let unregister: (() => void) | undefined
    // A notice that is being worked through may still hold the registration after it has left.
    const ask = () => void (isMounted && gate.ask())
    Promise.all([registrations.load(), findRecordType()]).then(
      ([{ registerReRead }, recordType]) => {
        if (recordType && isMounted) unregister = registerReRead({ recordType, reread: ask, rereadAll: ask })
      },
      (failure) =>
        console.error(`data: the ${key} list could not register for changes, so it will not update by itself`, failure),
    )
    return () => {
      isMounted = false
      gate.close()
      unregister?.()
    }
  }, [key])
}
