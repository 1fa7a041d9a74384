import { filledOr, recordsOf, type Stored, textOr, textsOf } from '@quendal/data/stored-values'
import { readAmount } from '@quendal/design-system/value-formats'
import { minorPerMajor } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { searchText } from '../record-words/search'
import type { RecordDocument } from '../record-words/shown-field'

/** How an organization asks for payment for the rows of one table. */
interface PaymentAsk {
  readonly tableId: string
  readonly mode: 'fixed' | 'service' | 'field'
  /** Of a fixed amount, in the currency's smallest unit. */
  readonly amountCents: number | null
  readonly amountField: string | null
  readonly currency: string
  readonly description: string
  /** The portal may take the payment. */
  readonly enabled: boolean
  /** The field whose words tell whether something is left to pay. */
  readonly wordField: string | null
  /** With one of these words a row is paid, whatever the payments say. */
  readonly settledWords: readonly string[]
  /** With one of these, nothing is asked for it. */
  readonly freeWords: readonly string[]
}

interface RowPayment {
  readonly recordId: string
  readonly status: string
}

const DEFAULT_CURRENCY = 'USD'
/** In the currency's smallest unit. Nobody takes a smaller payment. */
const LEAST_AMOUNT = 50

const plain = (word: string) => word.trim().toLowerCase()

function readAsk(ask: Stored): PaymentAsk[] {
  const tableId = filledOr(ask.table_id, null)
  if (tableId === null) return []
  const mode = ask.amount_mode === 'fixed' || ask.amount_mode === 'service' ? ask.amount_mode : 'field'
  return [
    {
      tableId,
      mode,
      amountCents: isFiniteNumber(ask.amount_cents) ? ask.amount_cents : null,
      amountField: filledOr(ask.amount_field, null),
      currency: textOr(ask.currency, '').trim().toUpperCase() || DEFAULT_CURRENCY,
      description: textOr(ask.description, '').trim() || 'Payment',
      enabled: ask.enabled === true,
      wordField: filledOr(ask.word_field, null),
      settledWords: textsOf(ask.settled_words).map(plain),
      freeWords: textsOf(ask.free_words).map(plain),
    },
  ]
}

export const readAsks = (asks: unknown): PaymentAsk[] => recordsOf(asks).flatMap(readAsk)

export const readPayments = (payments: unknown): RowPayment[] =>
  recordsOf(payments).map(({ record_id, status }) => ({ recordId: textOr(record_id, ''), status: textOr(status, '') }))

/** What the row's own field says of its payment. */
export const paymentWord = ({ wordField }: PaymentAsk, values: RecordDocument): string =>
  searchText(ownValue(values, wordField)).trim()

/** A field holds 19.99, which is 1999 cents and not 1998.9999…; and 1200 yen, which are 1200. */
function fieldAmount({ amountField, currency }: PaymentAsk, values: RecordDocument): number | null {
  const amount = readAmount(ownValue(values, amountField), currency)
  return amount === null ? null : Math.round(amount * minorPerMajor(currency))
}

/** In the currency's smallest unit; null when there is no amount that could be paid. */
export function amountToPay(ask: PaymentAsk, values: RecordDocument): number | null {
  if (ask.mode === 'service') return null
  const amount = ask.mode === 'fixed' ? ask.amountCents : fieldAmount(ask, values)
  return amount !== null && Number.isSafeInteger(amount) && amount >= LEAST_AMOUNT ? amount : null
}

type PaymentState = 'paid' | 'none' | 'pending' | 'owed' | 'unpriced'

/** `payments` are those of the row, in the order in which the database lists them. */
export function paymentState(ask: PaymentAsk, values: RecordDocument, payments: readonly RowPayment[]): PaymentState {
  const word = plain(paymentWord(ask, values))
  if (payments.some(({ status }) => status === 'paid') || ask.settledWords.includes(word)) return 'paid'
  if (ask.freeWords.includes(word)) return 'none'
  if (amountToPay(ask, values) === null) return 'unpriced'
  return payments[0]?.status === 'pending' ? 'pending' : 'owed'
}
