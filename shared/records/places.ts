// Where a record or a table lives, for whoever has only its id.

import { mapStoreError } from '@quendal/data/results'
import { filledOr, listOf, numberOr, recordOf, textOr } from '@quendal/data/stored-values'
import { isAbsentDoor } from '@quendal/data/wire/capture-filter'
import { askRecordsAgain } from './doors/ask-again'
import { type RecordsDataSource, STORE_SCHEMA, type StoreResponse } from './doors/data-source'

const DOOR = 'record_place'
const DEFAULT_CAP = 200

/** How a table's page begins, so that its outline can be drawn before its rows come. */
export interface OpeningView {
  readonly cap: number
  readonly layout?: string
  readonly groupField?: string
  /** The rows of each group. */
  readonly groups?: readonly number[]
}

export type RecordPlace =
  | {
      readonly state: 'found'
      readonly organizationId: string
      readonly kind: string
      readonly path: string | null
      /** False when it is archived. */
      readonly live: boolean
      /** The id to use from now on. It differs from the one asked for when that record was merged into another. */
      readonly resolvedId: string
      readonly rowsVisible?: number
      readonly opening?: OpeningView
    }
  | { readonly state: 'not-given' }
  | { readonly state: 'unavailable'; readonly why: string }

const isCount = (value: unknown): value is number => typeof value === 'number' && numberOr(value, -1) >= 0

export function openingViewOf(value: unknown): OpeningView | undefined {
  const stored = recordOf(value)
  const [layout, groupField] = [filledOr(stored.layout, undefined), filledOr(stored.group_field, undefined)]
  const groups = Array.isArray(stored.groups) ? listOf(stored.groups).filter(isCount) : undefined
  if (!layout && !groupField && !groups) return undefined
  return {
    cap: (isCount(stored.cap) && stored.cap) || DEFAULT_CAP,
    ...(layout && { layout }),
    ...(groupField && { groupField }),
    ...(groups && { groups }),
  }
}

const unavailable = (why: string): RecordPlace => ({ state: 'unavailable', why })

export function placeOfResponse({ data, error }: StoreResponse, askedId: string): RecordPlace {
  if (error && isAbsentDoor(error.code)) {
    console.warn(`[@quendal/records] the store has no door custom.${DOOR}: ${error.message}`)
    return unavailable('The record store cannot say yet where things are.')
  }
  if (error?.message) return unavailable(mapStoreError(error, 'locateRecord').message)
  if (error) return unavailable('The record store refused to say where this is.')
  if (data === null || data === undefined) return { state: 'not-given' }

  const { organization_id: organizationId, kind, path, live, resolved_id, rows_visible, opening_view } = recordOf(data)
  if (typeof organizationId !== 'string' || typeof kind !== 'string') {
    return unavailable('The record store answered something this page cannot read.')
  }
  const opening = openingViewOf(opening_view)
  return {
    state: 'found',
    organizationId,
    kind,
    path: textOr(path, null),
    live: live !== false,
    resolvedId: textOr(resolved_id, askedId),
    ...(isCount(rows_visible) && { rowsVisible: rows_visible }),
    ...(opening && { opening }),
  }
}

export async function locateRecord(dataSource: RecordsDataSource, id: string): Promise<RecordPlace> {
  const ask = () => dataSource.rpc(DOOR, { p_id: id }, { schema: STORE_SCHEMA, allowAbsentDoor: true })
  return placeOfResponse(await askRecordsAgain(ask, { safe: true }), id)
}

/** Whether the person can open this table, in whichever of their organizations it lives unless one is named. */
export async function checkTableOpens(
  records: { readonly config: { readonly dataSource: RecordsDataSource } },
  tableId: string,
  home?: string,
): Promise<{ ok: true; opens: boolean } | { ok: false; why: string }> {
  const place = await locateRecord(records.config.dataSource, tableId)
  if (place.state === 'unavailable') return { ok: false, why: place.why }
  const isThere = place.state === 'found' && (home === undefined || place.organizationId === home)
  return { ok: true, opens: isThere && place.kind === 'table' && place.live }
}
