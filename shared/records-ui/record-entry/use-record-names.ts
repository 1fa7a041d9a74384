import { isUuid } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import type { RecordsClient } from '@quendal/records'
import { useEffect, useState } from 'react'
import { NAME_NOT_LOADED, NO_ACCESS_NAME } from '../pick-or-add'

/** Sent where the field has no id of its own. */
const NO_FIELD_ID = '00000000-0000-0000-0000-000000000000'

const NOTHING: ReadonlyMap<string, string> = new Map()

/** The names of the records, each asked for once. */
export function useRecordNames(client: RecordsClient, fieldId: string, ids: readonly string[]) {
  const [names, setNames] = useState(NOTHING)
  const missing = ids.filter((id) => !names.has(id)).join()
  const learn = (learned: Iterable<readonly [string, string]>) => setNames((known) => new Map([...known, ...learned]))

  useEffect(() => {
    if (!missing) return
    let isDropped = false
    const asked = missing.split(',')
    void client
      .relationWordsMany({ field_id: isUuid(fieldId) ? fieldId : NO_FIELD_ID, record_ids: asked })
      .then((read) => {
        if (isDropped) return
        const nameOf = (id: string) => (read.ok ? (ownValue(read.data, id) ?? NO_ACCESS_NAME) : NAME_NOT_LOADED)
        setNames((known) => new Map([...known, ...asked.map((id) => [id, nameOf(id)] as const)]))
      })
    return () => {
      isDropped = true
    }
  }, [client, fieldId, missing])
  return { names, learn }
}
