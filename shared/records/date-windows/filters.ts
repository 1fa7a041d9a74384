import { holdsMoments, type TableField } from '@quendal/data/types'
import { isValidZone, ownZone } from '@quendal/kit/format-time/wall-time'
import { fieldOf, isPlainRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { isFilterNode } from '../query/filter-tree'
import { pageZone } from './business-zones'
import { isRelativeWindow, relativeWindow, type WindowOptions } from './window'

export interface DateFieldFacts {
  /** The field stores instants, not dates. */
  readonly instants: boolean
  readonly zone?: string
}

export interface DateFields {
  readonly byId: ReadonlyMap<string, DateFieldFacts>
  readonly byKey: ReadonlyMap<string, DateFieldFacts>
}

export function dateFieldsOf(fields: readonly TableField[]): DateFields {
  const factsOf = (field: TableField): DateFieldFacts => ({
    instants: holdsMoments(field),
    zone: textFieldOf(field.display_format?.options, 'businessZone') || undefined,
  })
  return {
    byId: new Map(fields.map((field) => [field.id, factsOf(field)])),
    byKey: new Map(fields.map((field) => [field.key, factsOf(field)])),
  }
}

/** The filter itself cannot be a window, since there `relative` is the key of a field. Its members can. */
export function hasRelativeWindows(filter: unknown): boolean {
  const members = Array.isArray(filter) || isPlainRecord(filter) ? Object.values(filter) : []
  return members.some((member) => isRelativeWindow(member) || hasRelativeWindows(member))
}

/** A copy of a list or a record with every member changed. Any other value has no members and stays. */
function withMembers(value: unknown, change: (member: unknown, key: string) => unknown): unknown {
  if (Array.isArray(value)) return value.map((item, index) => change(item, String(index)))
  if (!isPlainRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, change(member, key)]))
}

/** The filter with each window replaced by its bounds, as its own field stores them. */
export function resolveRelativeWindows<Filter>(
  filter: Filter,
  fields: DateFields,
  options: WindowOptions = {},
): Filter {
  if (!hasRelativeWindows(filter)) return filter
  // One moment for all, or two windows resolved around midnight would disagree about today.
  const { now = Date.now() } = options
  const boundsOf = (window: unknown, field: DateFieldFacts | undefined) =>
    field && relativeWindow(window, { ...options, now, instants: field.instants, zone: field.zone ?? options.zone })

  function resolve(value: unknown): unknown {
    if (!isFilterNode(value) || value.op !== 'within' || value.args.length !== 2) return withMembers(value, resolve)
    const [reference, constant] = value.args
    const bounds = boundsOf(fieldOf(constant, 'const'), fields.byId.get(textFieldOf(reference, 'field')))
    return bounds ? { ...value, args: [reference, { const: bounds }] } : value
  }

  if (isFilterNode(filter)) return resolve(filter) as Filter
  return withMembers(
    filter,
    (condition, key) => boundsOf(condition, fields.byKey.get(key)) ?? resolve(condition),
  ) as Filter
}

/** Gives each relative window a time zone, by which the store can turn it into dates. */
export function stampWindowZones<Filter>(filter: Filter, zone?: string | null): Filter {
  if (!hasRelativeWindows(filter)) return filter
  // Outside a page the machine's zone says nothing about the person.
  const tz = isValidZone(zone) ? zone : (pageZone() ?? ('document' in globalThis ? ownZone() : undefined))
  if (!tz) return filter
  const stamp = (value: unknown): unknown =>
    isRelativeWindow(value) ? { ...value, tz: value.tz || tz } : withMembers(value, stamp)
  return withMembers(filter, stamp) as Filter
}
