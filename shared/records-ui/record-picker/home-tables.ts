import { caselessCollator } from '@quendal/kit/format'
import { ageOf } from '@quendal/kit/time-since'
import { locateRecord, type RecordPlace, type RecordsDataSource } from '@quendal/records'
import { recordsDoorCaller } from '@quendal/records/doors'
import { HomeContext } from '@quendal/rich-content/contexts/home'
import { use, useEffect, useMemo, useState } from 'react'
import { useOptionalRecordsClient, usePagePerson } from '../reads'
import { readCache } from '../reads/read-cache'
import { refusalSentence } from '../refusals'
import { type HomeTable, homeTablesOf } from './table-entries'

export interface TableRead {
  readonly loading: boolean
  readonly error?: string
  readonly rows: readonly HomeTable[]
}

export const RECORDS_NOT_CONNECTED = 'Records are not connected here.'

const TABLES_FRESH_MS = 5000
const READING: TableRead = { loading: true, rows: [] }
const NOT_CONNECTED: TableRead = { loading: false, error: RECORDS_NOT_CONNECTED, rows: [] }

/** Answers that several choosers of a page share for a moment. Bad ones are asked for again, as are another person's. */
class FreshAnswers<Answer> {
  readonly #sources = new WeakMap<RecordsDataSource, Map<string, { readonly at: number; answer: Promise<Answer> }>>()

  constructor(
    private readonly read: (dataSource: RecordsDataSource, id: string) => Promise<Answer>,
    private readonly isGood: (answer: Answer) => boolean,
  ) {}

  get(dataSource: RecordsDataSource, id: string): Promise<Answer> {
    const answers = this.#sources.get(dataSource) ?? new Map()
    this.#sources.set(dataSource, answers)
    const key = `${readCache().person}|${id}`
    const known = answers.get(key)
    if (known && ageOf(known.at) < TABLES_FRESH_MS) return known.answer
    const own = { at: Date.now(), answer: this.read(dataSource, id) }
    answers.set(key, own)
    void own.answer.then((answer) => {
      if (!this.isGood(answer) && answers.get(key) === own) answers.delete(key)
    })
    return own.answer
  }
}

const tableReads = new FreshAnswers<TableRead>(
  async (dataSource) => {
    const ask = recordsDoorCaller({ dataSource })
    const read = await ask('data_home', { p_include_platform_tables: true }, 'custom.data_home')
    if (!read.ok) {
      return { loading: false, error: refusalSentence(read.error) || 'Tables could not be read.', rows: [] }
    }
    const rows = homeTablesOf(read.data).sort((one, other) =>
      caselessCollator.compare(one.table_name, other.table_name),
    )
    return { loading: false, rows }
  },
  ({ error }) => error === undefined,
)

const places = new FreshAnswers<RecordPlace>(locateRecord, ({ state }) => state !== 'unavailable')

/** What the latest question was answered, and nothing while it is asked. */
function useLatest<Answer>(
  dataSource: RecordsDataSource | undefined,
  id: string,
  answers: FreshAnswers<Answer>,
  /** Another number asks again. */
  round = 0,
) {
  const person = usePagePerson()
  const [settled, setSettled] = useState<{ readonly key: readonly unknown[]; readonly answer: Answer }>()
  useEffect(() => {
    if (!dataSource || !id) return
    let isDropped = false
    void answers.get(dataSource, id).then((answer) => {
      if (!isDropped) setSettled({ key: [dataSource, id, person, round], answer })
    })
    return () => {
      isDropped = true
    }
  }, [dataSource, id, person, round, answers])
  const isLatest = settled?.key.every((part, index) => part === [dataSource, id, person, round][index])
  return isLatest ? settled?.answer : undefined
}

/** The tables that the person can reach: in an application those of its organization, elsewhere those of all their own. */
export function useDataHomeTables(given?: RecordsDataSource, round?: number): TableRead {
  const home = use(HomeContext)
  const client = useOptionalRecordsClient()
  const dataSource = given ?? client?.config.dataSource
  const read = useLatest(dataSource, 'all', tableReads, round)
  useEffect(() => {
    if (!dataSource) console.warn(`[records-ui] ${RECORDS_NOT_CONNECTED}`)
  }, [dataSource])
  const shown = useMemo(
    () => read && { ...read, rows: read.rows.filter((table) => !home || table.organization_id === home) },
    [read, home],
  )
  return dataSource ? (shown ?? READING) : NOT_CONNECTED
}

/** The organization of a table; null when it can't be found, and nothing while it is looked for. */
export function useTableOrganization(dataSource: RecordsDataSource | undefined, tableId: string) {
  const place = useLatest(dataSource, tableId, places)
  if (!place) return undefined
  return place.state === 'found' && place.kind === 'table' ? place.organizationId : null
}
