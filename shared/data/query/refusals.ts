// The query cache knows a failure only as a throw, so a refusal travels through it inside an error.
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { SourceRefusals, SourceResult } from './source'

const DEFAULT_RETRIES = 2

export class DataRefusal<Refusal = unknown> extends Error {
  override readonly name = 'DataRefusal'

  constructor(readonly error: Refusal) {
    super(textFieldOf(error, 'message') || textFieldOf(error, 'sentence') || 'refused')
  }
}

export function unwrapResult<Data>(result: SourceResult<Data>): Data {
  if (!result.ok) throw new DataRefusal(result.error)
  return result.data
}

export function refusalOf<Refusal>(
  source: { readonly refusals: SourceRefusals<Refusal> },
  thrown: unknown,
): Refusal | null {
  if (thrown == null) return null
  return thrown instanceof DataRefusal ? thrown.error : source.refusals.fromThrown(thrown)
}

const refusalIn = <Refusal>(thrown: unknown): Refusal | null => (thrown instanceof DataRefusal ? thrown.error : null)

/** Whether the same read may go well later. Otherwise the source has refused it for good. */
export const mayPass = <Refusal>(refusals: SourceRefusals<Refusal>, thrown: unknown): boolean =>
  refusals.retryable(refusalIn(thrown))

/** The cache's `retry` for the reads of a source. */
export const retryPolicyOf =
  <Refusal>(refusals: SourceRefusals<Refusal>) =>
  (failures: number, thrown: unknown) =>
    mayPass(refusals, thrown) && failures < (refusals.retries?.(refusalIn(thrown)) ?? DEFAULT_RETRIES)

/** Returns the source's result. An error that it throws becomes a refusal. */
export async function resultOf<Data, Refusal>(
  refusals: SourceRefusals<Refusal>,
  ask: () => Promise<SourceResult<Data, Refusal>>,
): Promise<SourceResult<Data, Refusal>> {
  try {
    return await ask()
  } catch (thrown) {
    return { ok: false, error: refusals.fromThrown(thrown) }
  }
}
