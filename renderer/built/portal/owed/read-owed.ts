/*
 * Asks the database what a client owes for the rows already read from a portal's tables, and turns
 * the answer into a sorted list with hints on whether paying is possible. The ids of the rows go
 * out in one call, and asks, payments and values come back, which payment-asks judges row by row.
 * Paid and free rows drop out on the way. The two small functions at the end turn the result into
 * a choice of block and a line of text.
 */
import type { Db } from '@quendal/data'
import { recordOf, recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import { portal_owed } from '@quendal/data/tables/custom.generated'
import { isRecord } from '@quendal/kit/unknown-value'
import { tableRecordHeadline } from '../reads/documents'
import { type DoorCaller, refusingCall } from '../reads/door-refusal'
import type { PortalMembership } from '../reads/membership'
import type { PortalTableRead } from '../reads/portal-table'
import { amountToPay, paymentState, paymentWord, readAsks, readPayments } from './payment-asks'

/** A row for which the client still owes something, or may do so. */
export interface OwedItem {
  readonly recordId: string
  /** In the currency's smallest unit; null when no amount is set. */
  readonly amountCents: number | null
  readonly currency: string
  readonly description: string
  /** What the row itself says of its payment. */
  readonly word: string
  readonly state: 'owed' | 'pending' | 'unpriced'
  /** The portal may take the payment. */
  readonly payable: boolean
  readonly tableName: string
  readonly headline: string
}

/**
 * With no items, payRefusal is null too, since there is nothing that a refusal could hold back.
 */
export interface OwedRead {
  readonly items: readonly OwedItem[]
  /** Why nothing can be paid here, when that is so. */
  readonly payRefusal: string | null
  /** A table shows amounts of money, but none is marked as owed. */
  readonly unmarkedMoney: boolean
  readonly business: Stored | null
}

export const PAYMENT_REFUSAL = 'Payments can’t be taken here yet.'

/**
 * The order here is the order of the list: owed rows first, then pending ones, then those without
 * an amount.
 */
const OWED_STATES = ['owed', 'pending', 'unpriced'] as const

/**
 * Charges must be enabled in either case. A live account passes everywhere, any other one just
 * where isLive is false.
 */
const canTakePayments = (account: unknown, isLive: boolean) => {
  const { charges_enabled, live } = recordOf(account)
  return charges_enabled === true && (live === true || !isLive)
}

/**
 * Compares ids as plain strings, so "10" stands before "9". The order is stable and does not
 * depend on the reader's language.
 */
const byId = (one: { readonly id: string }, other: { readonly id: string }) =>
  one.id < other.id ? -1 : Number(one.id > other.id)

const showsMoney = ({ fields }: PortalTableRead) => fields.some(({ format }) => format?.id === 'currency')

/** What they owe for their rows in the tables of a portal. `isLive`: only real money counts. */
export async function readOwed(
  db: Db,
  { organization_id, portal_id }: PortalMembership,
  reads: readonly PortalTableRead[],
  isLive = true,
  ask: DoorCaller = refusingCall,
): Promise<OwedRead> {
  const answer = recordOf(
    await ask(db, portal_owed, {
      p_organization_id: organization_id,
      p_portal_id: portal_id,
      p_record_ids: reads.flatMap(({ records }) => records.map(({ id }) => id)),
    }),
  )
  const asks = readAsks(answer.asks)
  // Grouping keeps the order of the answer within each row, on which paymentState relies when it
  // looks at the first payment.
  const payments = Map.groupBy(readPayments(answer.payments), ({ recordId }) => recordId)
  const values = new Map(recordsOf(answer.records).map((record) => [textOr(record.id, ''), recordOf(record.values)]))
  // If several asks name the same table, the first one counts.
  const askOf = ({ table }: PortalTableRead) => asks.find(({ tableId }) => tableId === table.table_id)

  const found = reads.flatMap((read): OwedItem[] => {
    const asked = askOf(read)
    if (!asked) return []
    return read.records.toSorted(byId).flatMap(({ id }) => {
      const held = values.get(id)
      // A row without values in the answer leaves state undefined and is skipped, as are paid and
      // free rows.
      const state = held && paymentState(asked, held, payments.get(id) ?? [])
      if (!state || state === 'paid' || state === 'none') return []
      return [
        {
          recordId: id,
          amountCents: amountToPay(asked, held),
          currency: asked.currency,
          description: asked.description,
          word: paymentWord(asked, held),
          state,
          payable: asked.enabled,
          tableName: read.table.name,
          headline: tableRecordHeadline(read, id),
        },
      ]
    })
  })
  const items = OWED_STATES.flatMap((state) => found.filter((item) => item.state === state))
  // An unpriced row could not be paid in any case, so it gives no reason to show a refusal.
  const couldPay = items.some(({ payable, state }) => payable && state !== 'unpriced')
  return {
    items,
    payRefusal: couldPay && !canTakePayments(answer.account, isLive) ? PAYMENT_REFUSAL : null,
    unmarkedMoney:
      items.length === 0 && reads.some((read) => read.records.length > 0 && !askOf(read) && showsMoney(read)),
    business: isRecord(answer.business) ? answer.business : null,
  }
}

/**
 * Items win over everything else. Unmarked money is told on the block's own page and hides the
 * block elsewhere, so that "empty" does not claim that nothing is owed.
 */
export function owedBlockState(
  itemCount: number,
  unmarkedMoney: boolean,
  isOwnPage: boolean,
): 'list' | 'empty' | 'unlisted' | 'hide' {
  if (itemCount > 0) return 'list'
  if (!unmarkedMoney) return 'empty'
  return isOwnPage ? 'unlisted' : 'hide'
}

/**
 * An empty text counts as no amount, which avoids a line that reads " due".
 */
export const dueLine = (amountText: string | null | undefined): string | null =>
  amountText ? `${amountText} due` : null
