import type { RecordFilter } from '@quendal/data/types'
import { dateFieldsOf, hasRelativeWindows, resolveRelativeWindows } from '../../date-windows'
import { aggCalendar, MONDAY } from '../calendar'
import type { ClientCore } from '../core'
import { fields } from '../tables/fields'

/** The filter as it is sent: relative periods such as "this week" become dates. */
export async function preparedFilter(
  core: ClientCore,
  table_id: string,
  filter: RecordFilter | null | undefined,
): Promise<RecordFilter> {
  if (!filter || !hasRelativeWindows(filter)) return filter ?? {}
  const [read, calendar] = await Promise.all([fields(core, { table_id, recordType: '*' }), aggCalendar(core)])
  if (!read.ok) return filter
  const { week_start = MONDAY, time_zone } = calendar.ok ? calendar.data : {}
  return resolveRelativeWindows(filter, dateFieldsOf(read.data), { weekStart: week_start, zone: time_zone })
}

export const hasMembers = (record: object | null | undefined) => Object.keys(record ?? {}).length > 0

/** A blank search becomes null, because the door caller refuses empty arguments. */
export const searchOrNull = (search: string | null | undefined) => (search?.trim() ? search : null)
