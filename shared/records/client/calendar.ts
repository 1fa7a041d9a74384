/*
 * Reads the calendar of whichever organization the given `ask` is bound to, which is why the call
 * itself passes no arguments.
 */
import { mapData } from '@quendal/data/results'
import { numberOr, recordOf, textOr } from '@quendal/data/stored-values'
import type { RecordsResult } from '@quendal/data/types'
import type { DoorCall } from '../doors/caller'

/** How an organization cuts its days and weeks. */
interface AggregateCalendar {
  /** 0 is Sunday. */
  readonly week_start: number
  readonly time_zone: string | null
}

/**
 * Counted from Sunday as 0.
 */
export const MONDAY = 1

export async function aggCalendar(core: { readonly ask: DoorCall }): Promise<RecordsResult<AggregateCalendar>> {
  return mapData(await core.ask('agg_calendar', {}, 'aggCalendar'), (data) => {
    const { week_start, time_zone } = recordOf(data)
    // Without a usable `week_start` the week begins on Monday; a missing zone stays null.
    return { week_start: numberOr(week_start, MONDAY), time_zone: textOr(time_zone, null) }
  })
}
