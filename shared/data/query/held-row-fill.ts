// Some feeds leave out large fields that a write did not touch. This takes them from the row in the cache. It is only
// loaded for sources that need it.
import type { QueryClient } from '@tanstack/react-query'
import { heldRow, liveListsOf, pagesOf, rowEntryOf } from './lists'
import { rowsOf } from './pages'
import type { SourceOf, Values } from './source'

const TIMESTAMP = /^(\d{4}-\d\d-\d\d)[T ](\d\d:\d\d:\d\d)(?:\.(\d+))?(?:Z|([+-]\d\d)(?::?(\d\d))?)$/

/** The same text for the same instant, however it was written. A date would lose the microseconds. */
function instantOf(value: unknown): string | undefined {
  const [, day, time, fraction = '', hours = '+00', minutes = '00'] =
    (typeof value === 'string' && TIMESTAMP.exec(value)) || []
  const ms = Date.parse(`${day}T${time}${hours}:${minutes}`)
  return day && !Number.isNaN(ms) ? `${ms}.${fraction.padEnd(6, '0')}` : undefined
}

function isSameValue(one: unknown, other: unknown): boolean {
  const instant = instantOf(one)
  return (instant !== undefined && instant === instantOf(other)) || JSON.stringify(one) === JSON.stringify(other)
}

/** How many versions the carried row is ahead of a copy. Returns nothing unless both have a version. */
function leadOver<Row>(source: SourceOf<Row>, carried: Values, copy: Row): number | undefined {
  const [theirs, ours] = [source.version(carried as Row), source.version(copy)]
  return typeof theirs === 'number' && typeof ours === 'number' ? theirs - ours : undefined
}

/** Only the very next version may be completed: a write in between could have changed what is missing. */
export function filledFromHeld<Row>(
  client: QueryClient,
  source: SourceOf<Row>,
  id: string,
  carried: Values,
  change: string | null | undefined,
): Row | null {
  const held = change === 'UPDATE' ? heldRow(client, source, id) : null
  return held && leadOver(source, carried, held) === 1 ? (source.liveRow?.({ ...held, ...carried }) ?? null) : null
}

/** Whether every copy in the cache already knows what the carried row says. */
export function droppedAsHeld<Row>(client: QueryClient, source: SourceOf<Row>, id: string, carried: Values): boolean {
  const listed = liveListsOf(client, source).flatMap((list) => rowsOf(pagesOf<Row>(list)))
  const entry = rowEntryOf(client, source, id)
  const copies = [...(entry ? [entry] : []), ...listed.filter((row) => source.id(row) === id)]

  function knowsIt(copy: Row): boolean {
    const values = copy as Values
    const lead = leadOver(source, carried, copy)
    if (lead === undefined || lead > 0 || !source.liveRow?.(values)) return false
    return lead < 0 || Object.keys(carried).every((key) => !(key in values) || isSameValue(carried[key], values[key]))
  }
  return copies.length > 0 && copies.every(knowsIt)
}
