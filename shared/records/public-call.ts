import type { RecordsClient } from './client'

/** The answer of a function that visitors read through; null when it gives none. A refusal is thrown. */
export async function publicFunctionCall(
  records: Pick<RecordsClient, 'callPublic'>,
  name: string,
  args: Readonly<Record<string, unknown>>,
): Promise<unknown> {
  const answer = await records.callPublic(name, args)
  if (!answer.ok) throw new Error(answer.error.message, { cause: answer.error })
  return answer.data ?? null
}
