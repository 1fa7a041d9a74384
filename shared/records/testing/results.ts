import type { RecordsError, RecordsResult } from '@quendal/data/types'

/** The data of what must have succeeded. */
export async function dataOf<Data>(answer: RecordsResult<Data> | Promise<RecordsResult<Data>>): Promise<Data> {
  const result = await answer
  if (!result.ok) throw new Error(`refused: ${JSON.stringify(result.error)}`)
  return result.data
}

/** The error of what must have failed. */
export async function errorOf(answer: RecordsResult<unknown> | Promise<RecordsResult<unknown>>): Promise<RecordsError> {
  const result = await answer
  if (result.ok) throw new Error(`not refused: ${JSON.stringify(result.data)}`)
  return result.error
}
