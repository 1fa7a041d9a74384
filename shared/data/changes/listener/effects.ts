// Which effect shows a change: the page's own, the generic one, or none.

import { type ChangeReceipt, receiptFields } from '../receipts/receipt'
import { type ChangeEffect, type ChangeEffectHandle, listenerState, type ReceiptSource } from '../registrations'
import { resultWithin } from '../result-within'
import { EFFECT_ANSWER_MS, genericEffect } from './generic-effect'
import { recordName } from './reread'

type Staged = ChangeEffectHandle | null | undefined

export function setChangeEffect(effect: ChangeEffect | null): void {
  listenerState().effect = effect
}

const sayFailed = (receipt: ChangeReceipt, failure: unknown) =>
  console.error(
    `change-listener: the on-page effect for ${recordName(receipt)} failed; the page still updates`,
    failure,
  )

/** Tells the effect how the re-reads went. */
export function settleEffect(receipt: ChangeReceipt, effect: Staged, outcome: keyof ChangeEffectHandle): void {
  try {
    effect?.[outcome]()
  } catch (failure) {
    sayFailed(receipt, failure)
  }
}

async function askPageEffect(receipt: ChangeReceipt, source: ReceiptSource): Promise<Staged> {
  try {
    return await listenerState().effect?.(receipt, source)
  } catch (failure) {
    sayFailed(receipt, failure)
    return null
  }
}

/** For a removal whose page effect is late. If that shows nothing in the end, the generic effect steps in. */
function deferredRemoval(lateAnswer: Promise<Staged>, stageGeneric: () => Promise<Staged>): ChangeEffectHandle {
  let outcome: keyof ChangeEffectHandle | undefined
  let generic: Staged
  void lateAnswer.then(async (answer) => {
    if (answer || outcome === 'cancel') return
    generic = await stageGeneric()
    if (outcome) generic?.[outcome]()
  })
  const settle = (how: keyof ChangeEffectHandle) => () => {
    outcome = how
    generic?.[how]()
  }
  return { landed: settle('landed'), cancel: settle('cancel') }
}

export async function stageEffect(receipt: ChangeReceipt, source: ReceiptSource): Promise<Staged> {
  const isRemoval = receipt.operation === 'deleted'
  if (source === 'page-write') {
    const namesFields = receipt.operation === 'updated' && receiptFields(receipt).length > 0
    return isRemoval || namesFields ? (await genericEffect())?.stageGenericEffect(receipt, true) : null
  }

  // The snapshot names the record after it is gone. Should it fail, the record is named by its type.
  const early = isRemoval ? genericEffect() : undefined
  early?.then((effect) => effect?.notePageRecords()).catch(() => {})
  const stageGeneric = async () => (await (early ?? genericEffect()))?.stageGenericEffect(receipt, source === 'own-run')

  const asked = askPageEffect(receipt, source)
  const answer = await resultWithin(EFFECT_ANSWER_MS, asked, 'late' as const)
  if (answer === 'late') return isRemoval ? deferredRemoval(asked, stageGeneric) : null
  return answer || (source === 'own-run' || isRemoval ? stageGeneric() : null)
}
