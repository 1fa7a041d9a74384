import {
  type RecordFilter,
  type RecordsClient,
  type RecordsError,
  type RecordsResult,
  type RecordValues,
  success,
} from '@quendal/records'
import { useEffect, useState } from 'react'
import type { Relation } from './relation'

export interface Candidate {
  readonly id: string
  readonly tableId: string
  readonly document: RecordValues
}

interface Listed {
  readonly candidates: readonly Candidate[]
  /** Of the main table. */
  readonly filter?: RecordFilter
  readonly viewGone: boolean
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

async function listCandidates(client: RecordsClient, reach: Reach): Promise<RecordsResult<Listed>> {
  const [main = ''] = reach.tableIds
  const views = reach.viewId ? await client.views({ table_id: main }) : undefined
  const view = views?.ok ? views.data.find(({ view_id }) => view_id === reach.viewId) : undefined
  const filter = view?.filters
  const listed = await readAll(reach, (table_id, isMain) =>
    client.list({ table_id, limit: LISTED_MOST, ...(isMain && filter && { filter }) }),
  )
  return listed.ok
    ? success({ candidates: listed.data, viewGone: reach.viewId !== undefined && !view, ...(filter && { filter }) })
    : listed
}

const NONE: readonly Candidate[] = []

/** The records that may be picked: read whenever the list opens, and searched in the store while somebody types. */
export function useCandidates(client: RecordsClient, given: Reach, open: boolean, search: string) {
  // Its component is made anew for other tables.
  const [reach] = useState(given)
  const [listed, setListed] = useState<Listed>()
  const [found, setFound] = useState(NONE)
  const [listError, setListError] = useState<RecordsError>()
  const [searchError, setSearchError] = useState<RecordsError>()
  const [searched, setSearched] = useState('')
  const [round, setRound] = useState(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another round reads again.
  useEffect(() => {
    if (!open) return
    let isDropped = false
    void listCandidates(client, reach).then((read) => {
      if (isDropped) return
      if (read.ok) setListed(read.data)
      setListError(read.ok ? undefined : read.error)
    })
    return () => {
      isDropped = true
    }
  }, [client, reach, open, round])

  const sought = open ? search.trim() : ''
  const filter = listed?.filter
  useEffect(() => {
    if (!sought) return
    let isDropped = false
    const timer = setTimeout(async () => {
      const read = await readAll(reach, (table_id, isMain) =>
        client.listPage({ table_id, search: sought, limit: FOUND_MOST, ...(isMain && filter && { filter }) }),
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
  }, [client, reach, sought, filter])

  const candidates = listed && [...new Map([...listed.candidates, ...found].map((one) => [one.id, one])).values()]
  return {
    /** Nothing until the first read. */
    candidates,
    listError,
    searchError,
    viewGone: listed?.viewGone ?? false,
    isSearching: sought !== '' && sought !== searched,
    readAgain: () => setRound((before) => before + 1),
  }
}
