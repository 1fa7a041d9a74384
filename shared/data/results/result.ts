import type { RecordsError, RecordsFailure, RecordsResult, RecordsSuccess } from '../types'

export const success = <Data>(data: Data): RecordsSuccess<Data> => ({ ok: true, data })

export const failure = (error: RecordsError): RecordsFailure => ({ ok: false, error })

/** A success with its data changed. A failure passes as it is. */
export function mapData<Data, Changed>(
  result: RecordsResult<Data>,
  change: (data: Data) => Changed,
): RecordsResult<Changed> {
  return result.ok ? success(change(result.data)) : result
}

/** Asks for one item after another and joins the lists. The first failure is the answer, and ends the asking. */
export async function joinedInTurn<Item, Row>(
  items: readonly Item[],
  ask: (item: Item) => Promise<RecordsResult<readonly Row[]>>,
): Promise<RecordsResult<Row[]>> {
  const lists: (readonly Row[])[] = []
  for (const item of items) {
    const answer = await ask(item)
    if (!answer.ok) return answer
    lists.push(answer.data)
  }
  return success(lists.flat())
}
