import { globalSlot } from '@quendal/kit/global-slot'

/** The op ids that this page has lately made for its writes. By them it tells notices of its own writes from others. */
export interface OpLedger {
  mint(): string
  isOwn(opId: string | null | undefined): boolean
  clear(): void
  readonly size: number
}

interface OpLedgerOptions {
  readonly maxAgeMs?: number
  readonly maxSize?: number
}

export function createOpLedger({ maxAgeMs = 120_000, maxSize = 1000 }: OpLedgerOptions = {}): OpLedger {
  const mintedAt = new Map<string, number>()
  const isYoung = (at: number | undefined) => at !== undefined && Date.now() - at <= maxAgeMs
  return {
    mint() {
      const opId = crypto.randomUUID()
      mintedAt.set(opId, Date.now())
      for (const [oldest, at] of mintedAt) {
        if (isYoung(at) && mintedAt.size <= maxSize) break
        mintedAt.delete(oldest)
      }
      return opId
    },
    isOwn(opId) {
      if (!opId) return false
      if (isYoung(mintedAt.get(opId))) return true
      mintedAt.delete(opId)
      return false
    },
    clear: () => mintedAt.clear(),
    get size() {
      return mintedAt.size
    },
  }
}

export const sharedOpLedger = globalSlot('quendal.data.op-ledger', createOpLedger)
