import { onPersonChange } from '@quendal/auth/custody'
import { recordsOf, textOr } from '@quendal/data/stored-values'
import { displayId } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { isRowId, type RecordsClient, relationIdsOf, type TableField } from '@quendal/records'
import { useEffect, useMemo, useReducer, useState } from 'react'
import { useRefusedReads } from '../notices'
import { sharedAnswer, useOptionalRecordsClient } from '../reads'
import { fieldValueText } from '../values'
import { groupKeysOf, type MetricBlock, rowsOf } from './block'
import { choiceLabel, isLinking, type Names, readNames } from './group-names'
import type { GroupWords } from './groups'
import type { StoreMeasure } from './measures'

const SHARED_MS = 10_000
const READ = 'fields_and_relation_words'
const WAITING = '…'
/** All charts of one table ask at once, and need one answer. Built-in tables have one id in every organization. */
const readFields = (client: RecordsClient, table_id: string) =>
  sharedAnswer(
    client,
    `chart_fields:${client.config.organizationId}:${table_id}`,
    () => client.fields({ table_id, recordType: '*' }),
    SHARED_MS,
  )

interface ReadWords {
  readonly client: RecordsClient
  readonly tableId: string
  readonly fields: readonly TableField[]
  readonly words: WordsByField
  /** Some names are still asked for. */
  readonly isAsking: boolean
}

type WordsByField = ReadonlyMap<string, Names>

/**
 * The fields of a block's table, and the names of the records that its rows are grouped by. Where no client is at hand,
 * or the caller knows the fields, nothing is asked.
 */
export function useBlockWords(block: MetricBlock, tableId: string | undefined, given?: readonly TableField[]) {
  const client = useOptionalRecordsClient()
  const { take } = useRefusedReads(`${READ}:${tableId ?? ''}`)
  const [asked, askAgain] = useReducer((count: number) => count + 1, 0)
  const [read, setRead] = useState<ReadWords>()
  const keys = groupKeysOf(block)
  const groups = JSON.stringify(rowsOf(block).map((row) => keys.map((key) => row.groups[key])))
  const keyList = keys.join()

  // biome-ignore lint/correctness/useExhaustiveDependencies: `asked` rises when a refused read is tried again.
  useEffect(() => {
    if (!client || !tableId) return undefined
    let isWanted = true
    async function ask(store: RecordsClient, id: string): Promise<void> {
      const answer = given ? ({ ok: true, data: given } as const) : await readFields(store, id)
      if (!isWanted || !take(answer, askAgain) || !answer.ok) return
      const fields = answer.data
      // When only the rows have changed, most names are known already.
      setRead((known) => ({
        client: store,
        tableId: id,
        fields,
        words: known?.tableId === id && known.client === store ? known.words : new Map(),
        isAsking: true,
      }))
      const values = JSON.parse(groups) as unknown[][]
      const read = await Promise.all(
        keyList.split(',').map(async (key, place) => {
          const field = fields.find((one) => one.key === key)
          if (!field) return []
          const ofField = values.map((row) => row[place])
          return [{ key, words: await readNames(store, field, ofField) }]
        }),
      )
      if (!isWanted) return
      const found = read.flat()
      const refused = found.find(({ words }) => !words.ok)
      if (refused) take(refused.words, askAgain)
      const words = new Map(found.map((one) => [one.key, one.words.ok ? one.words.data : {}]))
      setRead({ client: store, tableId: id, fields, words, isAsking: false })
    }
    void ask(client, tableId)
    // The next person of the page may not see the names that this one does.
    const stopListening = onPersonChange(() => {
      setRead(undefined)
      askAgain()
    })
    return () => {
      isWanted = false
      stopListening()
    }
  }, [client, tableId, given, keyList, groups, asked, take])

  return useMemo(() => {
    const own = read?.tableId === tableId && read?.client === client ? read : undefined
    const fields = given ?? own?.fields
    // Where nobody asks for names, nobody may wait for them.
    const isAsking = client != null && tableId !== undefined && own?.isAsking !== false
    const wordsOf: GroupWords = (key, value) => {
      const field = fields?.find((one) => one.key === key)
      if (!field) return undefined
      const known = own?.words.get(key) ?? {}
      if (isLinking(field)) {
        const names = relationIdsOf(value).flatMap((id) => ownValue(known, id) ?? [])
        return names.join(', ') || (isAsking ? WAITING : undefined)
      }
      const unnamed = (choice: string) => (isAsking ? undefined : displayId(choice, isRowId(choice) ? 'short' : 'full'))
      return fieldValueText(field, value, {
        words: (_, choice) => choiceLabel(field, choice) ?? ownValue(known, choice) ?? unnamed(choice),
        loading: WAITING,
      })
    }
    return { fields, wordsOf }
  }, [client, read, tableId, given])
}

/** The measures that the store offers for a built-in table; nothing while they are unknown. */
export function useDrillMeasures(source?: { readonly token: string } | null): readonly StoreMeasure[] | undefined {
  const client = useOptionalRecordsClient()
  const token = source?.token
  const [kept, setKept] = useState<{ token: string; measures: readonly StoreMeasure[] }>()
  useEffect(() => {
    if (!client || !token) return undefined
    let isWanted = true
    void client.drillDescribe({ source: { kind: 'entity', token } }).then((answer) => {
      const described = answer.ok ? recordsOf((answer.data as { measures?: unknown } | null)?.measures) : []
      const measures = described.map((one): StoreMeasure => ({ ...one, key: textOr(one.key, '') }))
      if (isWanted) setKept({ token, measures })
    })
    return () => {
      isWanted = false
    }
  }, [client, token])
  return kept?.token === token ? kept?.measures : undefined
}
