import { onPersonChange } from '@quendal/auth/custody'
import { recordsOf, textOr } from '@quendal/data/stored-values'
import { ownValue } from '@quendal/kit/own-key'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { isRowId, type RecordsClient, relationIdsOf, type TableField } from '@quendal/records'
import { fieldKind } from '@quendal/records/field-kinds'
import { useEffect, useMemo, useReducer, useState } from 'react'
import { useRefusedReads } from '../notices'
import { sharedAnswer, useOptionalRecordsClient } from '../reads'
import { fieldValueText } from '../values'
import { groupKeysOf, type MetricBlock, rowsOf } from './block'
import type { GroupWords } from './groups'
import type { StoreMeasure } from './measures'

const SHARED_MS = 10_000
const READ = 'fields_and_relation_words'
const LINKING_KINDS = ['relation', 'member', 'attachment']

const isLinking = (field: TableField) => LINKING_KINDS.includes(fieldKind(field))

/** All charts of one table ask at once, and need one answer. */
const readFields = (client: RecordsClient, table_id: string) =>
  sharedAnswer(client, `chart_fields:${table_id}`, () => client.fields({ table_id, recordType: '*' }), SHARED_MS)

interface ReadWords {
  readonly client: RecordsClient
  readonly tableId: string
  readonly fields: readonly TableField[]
  readonly words: WordsByField
}

type WordsByField = ReadonlyMap<string, Readonly<Record<string, string>>>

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
      setRead({ client: store, tableId: id, fields, words: new Map() })
      const values = JSON.parse(groups) as unknown[][]
      const found = await Promise.all(
        keyList.split(',').map(async (key, place) => {
          const field = fields.find((one) => one.key === key)
          const record_ids = [...new Set(values.flatMap((row) => relationIdsOf(row[place])))].filter(isRowId)
          if (!field || !isLinking(field)) return []
          if (record_ids.length === 0) return [[key, {}] as const]
          const words = await store.relationWordsMany({ field_id: field.id, record_ids })
          if (!isWanted) return []
          return [[key, take(words, askAgain) && words.ok ? words.data : {}] as const]
        }),
      )
      if (isWanted) setRead({ client: store, tableId: id, fields, words: new Map(found.flat()) })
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
    const wordsOf: GroupWords = (key, value) => {
      const field = fields?.find((one) => one.key === key)
      if (!field) return undefined
      if (!isLinking(field)) return fieldValueText(field, value, { words: (_, choice) => choiceLabel(field, choice) })
      const words = own?.words.get(key)
      if (client && !words) return '…'
      const names = relationIdsOf(value).flatMap((id) => (words && ownValue(words, id)) ?? [])
      return names.length > 0 ? names.join(', ') : undefined
    }
    return { fields, wordsOf }
  }, [client, read, tableId, given])
}

/** A choice's label, where the field says it. */
function choiceLabel(field: TableField, key: string): string | undefined {
  const choice = recordsOf(field.public_choices).find((one) => one.key === key)
  return textFieldOf(choice, 'label') || undefined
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
