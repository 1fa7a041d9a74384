// Where the result of an action is kept, if its caller wants that.
import { type ActionResult, type AppletRefusal, appletRefusal } from '@quendal/applets/contract'
import type { FlatSurfaceAction } from '@quendal/kit/actions'
import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { plainCopy } from '../host/plain-copy'
import type { FoundRecord, ItemState, RecordSaver } from '../host/ports'
import { quotedLabel } from './may-start'
import { type RecordTarget, saveResultAsRecords } from './save-as-records'

export interface KeepOptions {
  /**
   * `{table}` adds records to a table, `{record}` changes one (either may also stand inside `record`). With `state`, the
   * item keeps their addresses; `{state}` alone keeps the result itself.
   */
  readonly into?: unknown
  readonly records?: RecordSaver
  /** The record that the result is for, as it was before the action ran. */
  readonly found?: FoundRecord | undefined
  readonly itemState?: ItemState
}

type IntoTarget =
  | { readonly kind: 'records'; readonly target: RecordTarget | null; readonly stateKey: string }
  | { readonly kind: 'state'; readonly stateKey: string }
  | { readonly kind: 'later'; readonly what: string }

function readTarget(into: unknown): IntoTarget {
  const stateOf = (value: unknown) => textFieldOf(value, 'state')
  if (fieldOf(into, 'record') !== undefined || fieldOf(into, 'table') !== undefined) {
    const inner = isRecord(fieldOf(into, 'record')) ? fieldOf(into, 'record') : into
    const [tableId, recordId] = [textFieldOf(inner, 'table'), textFieldOf(inner, 'record')]
    const target = tableId ? { tableId } : recordId ? { recordId } : null
    return { kind: 'records', target, stateKey: stateOf(inner) || stateOf(into) }
  }
  if (stateOf(into)) return { kind: 'state', stateKey: stateOf(into) }
  return { kind: 'later', what: fieldOf(into, 'page_value') === undefined ? 'another block' : 'a page value' }
}

/** The table or record that a result would be saved in; nothing where it goes elsewhere. */
export function readRecordTarget(into: unknown): RecordTarget | null {
  const place = readTarget(into)
  return place.kind === 'records' ? place.target : null
}

const isAsked = (into: unknown) => into !== undefined && into !== null

/** Why the result could not be kept there; nothing when it could. Asked before the action runs. */
export function intoTargetRefusal(
  action: FlatSurfaceAction,
  { into, records, itemState }: KeepOptions,
): AppletRefusal | undefined {
  if (!isAsked(into)) return undefined
  const place = readTarget(into)
  const label = quotedLabel(action)
  const isHosted = itemState?.hosted === true
  if (place.kind === 'later') {
    return appletRefusal('into_not_yet', `${label} can't save its result into ${place.what} yet.`)
  }
  if (place.kind === 'state') {
    if (isHosted) return undefined
    return appletRefusal('into_unavailable', `${label} has no item here to keep its result in.`)
  }
  if (!place.target) {
    return appletRefusal('into_target_invalid', `${label} names no table or record to save its result in.`)
  }
  if (!records) return appletRefusal('into_unavailable', `${label} can't save records on this page.`)
  if (!place.stateKey || isHosted) return undefined
  return appletRefusal('into_unavailable', `${label} has no item here to keep the record's address in.`)
}

/** What the run has produced; nothing while it is only under way. */
function producedBy({ runs }: FlatSurfaceAction, data: unknown): unknown {
  if (runs === 'mandate') return undefined
  if (runs !== 'server') return data
  return fieldOf(data, 'status') === 'applied' ? fieldOf(data, 'output') : undefined
}

/** Keeps the result of an action that has run, and answers it with the addresses of the records that hold it. */
export async function keepActionResult(
  action: FlatSurfaceAction,
  result: Extract<ActionResult, { ok: true }>,
  { into, records, found, itemState }: KeepOptions,
): Promise<ActionResult> {
  if (!isAsked(into)) return result
  const place = readTarget(into)
  const keep = async (stateKey: string, value: unknown) => {
    if (stateKey && itemState?.hosted) await itemState.patch({ [stateKey]: plainCopy(value) })
  }
  if (place.kind === 'state') await keep(place.stateKey, result.data)
  if (place.kind !== 'records' || !place.target || !records) return result
  const produced = producedBy(action, result.data)
  const saved = await saveResultAsRecords(records, place.target, produced, quotedLabel(action), found)
  if (!saved.ok) return saved
  await keep(place.stateKey, saved.data)
  return { ...result, saved: saved.data }
}
