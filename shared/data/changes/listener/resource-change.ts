// The `resource_changed` events of agent runs.
import { fieldOf } from '@quendal/kit/unknown-value'
import { asChangeReceipt, type ChangeReceipt, receiptProblem } from '../receipts/receipt'
import { receiptPlacesOf } from '../receipts/steps'
import { receiveReceipt } from './receive'

const carriedBy = (event: unknown) => receiptPlacesOf(event).find((value) => value != null)

export const carriesReceipt = (event: unknown) => carriedBy(event) !== undefined

/** Returns the event's receipt if it is valid. An invalid one is logged. */
export function receiptOfResourceChange(event: unknown): ChangeReceipt | null {
  const carried = carriedBy(event)
  const receipt = asChangeReceipt(carried)
  // A change of the run's context names no record, and no view shows it.
  const isOfContext = fieldOf(carried, 'record_type') === 'context' && !fieldOf(carried, 'record_id')
  if (!receipt && carried !== undefined && !isOfContext) {
    console.error(
      `change-listener: a change receipt could not be read (${receiptProblem(carried)}); the page will not update for this write`,
      carried,
    )
  }
  return receipt
}

export function handResourceChange(event: unknown, run: { readonly startedHere?: boolean } = {}): void {
  const receipt = receiptOfResourceChange(event)
  if (!receipt) return
  const { record_type, record_id } = receipt
  receiveReceipt(receipt, { startedHere: run.startedHere === true }).catch((error) =>
    console.error('change-listener: a change receipt could not be handed to the page listener', {
      record_type,
      record_id,
      error,
    }),
  )
}
