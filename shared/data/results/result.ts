import type { RecordsError, RecordsFailure, RecordsResult, RecordsSuccess } from '../types'

export const success = <Data>(data: Data): RecordsSuccess<Data> => ({ ok: true, data })

export const failure = (error: RecordsError): RecordsFailure => ({ ok: false, error })

/** Changes the data of a success. A failure is returned as it is. */
export function mapData<Data, Changed>(
  result: RecordsResult<Data>,
  change: (data: Data) => Changed,
): RecordsResult<Changed> {
  return result.ok ? success(change(result.data)) : result
}

/** Asks for one item after another and joins the lists. It ends at the first failure and returns that. */
export async function joinedInTurn<Item, Row>(
  items: readonly Item[],
  ask: (item: Item) => Promise<RecordsResult<readonly Row[]>>,
): Promise<RecordsResult<Row[]>> {
  const lists: (readonly Row[])[] = []
  for (const item of items) {
    const result = await ask(item)
    if (!result.ok) return result
    lists.push(result.data)
  }
  return success(lists.flat())
}
