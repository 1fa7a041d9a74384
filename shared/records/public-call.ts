import type { RecordsClient } from './client'

/** Calls a public function of the database and returns its data, or null. A refusal is thrown. */
export async function publicFunctionCall(
  records: Pick<RecordsClient, 'callPublic'>,
  name: string,
  args: Readonly<Record<string, unknown>>,
): Promise<unknown> {
  const result = await records.callPublic(name, args)
  if (!result.ok) throw new Error(result.error.message, { cause: result.error })
  return result.data ?? null
}
