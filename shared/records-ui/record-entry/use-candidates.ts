import {
  type RecordFilter,
  type RecordsClient,
  type RecordsError,
  type RecordsResult,
  type RecordValues,
  success,
} from '@quendal/records'
import { useEffect, useState } from 'react'
import { afterThose } from './after-those'
import type { Relation } from './relation'

export interface Candidate {
  readonly id: string
  readonly tableId: string
  readonly document: RecordValues
}

/** What limits the records of the main table. */
interface Limit {
  readonly filter?: RecordFilter
  /** There should be a limit, but it can't be read. */
  readonly isGone: boolean
}

type Reach = Pick<Relation, 'tableIds' | 'viewId'>

const LISTED_MOST = 200
const FOUND_MOST = 50
const TYPING_PAUSE_MS = 250

/** Asks every table at once. The first that refuses refuses for all. */
async function readAll(
  { tableIds }: Reach,
  read: (
    table_id: string,
    isMain: boolean,
  ) => Promise<RecordsResult<{ readonly rows: readonly Omit<Candidate, 'tableId'>[] }>>,
): Promise<RecordsResult<Candidate[]>> {
  const answers = await Promise.all(tableIds.map((tableId, index) => read(tableId, index === 0)))
  const refused = answers.find((answer) => !answer.ok)
  if (refused) return refused
  return success(
    answers.flatMap((answer, index) =>
      answer.ok ? answer.data.rows.map(({ id, document }) => ({ id, document, tableId: tableIds[index] ?? '' })) : [],
    ),
  )
}

async function readLimit(client: RecordsClient, { tableIds: [main = ''], viewId }: Reach): Promise<Limit> {
  if (!viewId) return { isGone: false }
  const views = await client.views({ table_id: main })
  const view = views.ok ? views.data.find(({ view_id }) => view_id === viewId) : undefined
  return { isGone: !view, ...(view?.filters && { filter: view.filters }) }
}

const filterIn = ({ filter }: Limit) => filter && { filter }

const NONE: readonly Candidate[] = []

/** The records that may be picked: read whenever the list opens, and searched in the store while somebody types. */
export function useCandidates(client: RecordsClient, given: Reach, open: boolean, search: string) {
  // Its component is made anew for other tables.
  const [reach] = useState(given)
  const [limit, setLimit] = useState<Limit>()
  const [listed, setListed] = useState<readonly Candidate[]>()
  const [found, setFound] = useState(NONE)
  const [listError, setListError] = useState<RecordsError>()
  const [searchError, setSearchError] = useState<RecordsError>()
  const [searched, setSearched] = useState('')
  const [round, setRound] = useState(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another round reads again.
  useEffect(() => {
    if (!open) return
    let isDropped = false
    async function readAnew(): Promise<void> {
      const known = await readLimit(client, reach)
      if (isDropped) return
      setLimit(known)
      // What was found lay within the former limit, so it is searched again.
      setFound(NONE)
      setSearched('')
      const read = await readAll(reach, (table_id, isMain) =>
        client.list({ table_id, limit: LISTED_MOST, ...(isMain && filterIn(known)) }),
      )
      if (isDropped) return
      if (read.ok) setListed((shown = NONE) => afterThose(shown, read.data, ({ id }) => id))
      setListError(read.ok ? undefined : read.error)
    }
    void readAnew()
    return () => {
      isDropped = true
    }
  }, [client, reach, open, round])

  const sought = open ? search.trim() : ''
  useEffect(() => {
    // Before the limit is known, records outside it would be found.
    if (!sought || !limit) return
    let isDropped = false
    const timer = setTimeout(async () => {
      const read = await readAll(reach, (table_id, isMain) =>
        client.listPage({ table_id, search: sought, limit: FOUND_MOST, ...(isMain && filterIn(limit)) }),
      )
      if (isDropped) return
      if (read.ok) setFound((known) => [...known, ...read.data])
      setSearchError(read.ok ? undefined : read.error)
      setSearched(sought)
    }, TYPING_PAUSE_MS)
    return () => {
      isDropped = true
      clearTimeout(timer)
    }
  }, [client, reach, sought, limit])

  const candidates = [...new Map([...(listed ?? []), ...found].map((one) => [one.id, one])).values()]
  return {
    /** Nothing until the first read. */
    candidates: listed || candidates.length > 0 ? candidates : undefined,
    listError,
    searchError,
    viewGone: limit?.isGone ?? false,
    isSearching: sought !== '' && sought !== searched,
    readAgain: () => setRound((before) => before + 1),
  }
}
