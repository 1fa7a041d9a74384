import { textOf } from '@quendal/kit/unknown-value'
import type { ErrorRecord, RecordError } from './record'

/** Runs a step whose failure nobody can act on. It goes into the ledger as text, and the caller goes on. */
export async function recording(
  record: RecordError,
  as: Pick<ErrorRecord, 'what' | 'profile'>,
  step: () => unknown,
): Promise<void> {
  try {
    await step()
  } catch (error) {
    record({ ...as, message: textOf(error) })
  }
}
