// What the effect could not show is logged and counted here. The page itself is up to date all the same.
import { globalSlot } from '@quendal/kit/global-slot'
import { pagePath } from '../page'
import type { ChangeReceipt } from '../receipts/receipt'

const misses = () => globalSlot('quendal.kit.change-effect-misses', () => new Map<string, number>())

/** How many effects found no element, by `<record type> <page path>`. */
export const effectMisses = (): ReadonlyMap<string, number> => misses()

export function noteMiss({ record_type, operation }: ChangeReceipt): void {
  const type = record_type || 'record'
  const key = `${type} ${pagePath()}`
  const before = misses().get(key) ?? 0
  misses().set(key, before + 1)
  if (before > 0) return
  console.warn(
    `change-effect: a ${type} was ${operation} and this page re-read it, but no row carries its id, so nothing was shown. Put data-record-id on the row.`,
  )
}

export const sayEffectFailed = (failure: unknown) =>
  console.error('change-listener: the generic change effect failed; the page still updates', failure)
