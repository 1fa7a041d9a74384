import { isUuid } from '@quendal/kit/format'
import { globalSlot } from '@quendal/kit/global-slot'
import { summarizeError } from '@quendal/kit/net-errors'
import { isValidZone } from './zones'

/** Reads the time zone in which an organization's days begin and end. */
export type BusinessZoneReader = (organizationId: string) => Promise<string | null | undefined>

interface ZoneRead {
  /** Never rejects: after a failed read there is no zone. */
  readonly zone: Promise<string | undefined>
  failedAt?: number
}

interface BusinessZones {
  reader?: BusinessZoneReader
  pageZone?: string
  /** Every organization that was asked about. While there is no reader, their reads are missing. */
  readonly seen: Map<string, ZoneRead | undefined>
}

export const BUSINESS_ZONE_RETRY_MS = 30_000

const state = () => globalSlot<BusinessZones>('quendal.records.business-zones', () => ({ seen: new Map() }))

function startRead(reader: BusinessZoneReader, organizationId: string): ZoneRead {
  const ask = async () => (await reader(organizationId)) || undefined
  const read: ZoneRead = {
    zone: ask().catch((failure) => {
      console.error('[@quendal/records] business zone not read:', summarizeError(failure))
      read.failedAt = Date.now()
      return undefined
    }),
  }
  return read
}

/** Starts the reads that are still needed. A failed one is made again only after a pause. */
export function readBusinessZones(organizationIds: Iterable<string | null | undefined>): void {
  const { reader, seen } = state()
  for (const id of [...organizationIds].filter(isUuid)) {
    const read = seen.get(id)
    const isDue = !read || (read.failedAt !== undefined && Date.now() - read.failedAt >= BUSINESS_ZONE_RETRY_MS)
    if (isDue) seen.set(id, reader && startRead(reader, id))
  }
}

/** Also reads the zones that were asked for before there was a reader. */
export function registerBusinessZoneReader(reader: BusinessZoneReader): void {
  state().reader = reader
  readBusinessZones(state().seen.keys())
}

/** An organization's zone, once it has been read. Nothing when it has none or it cannot be read. */
export async function businessZoneOf(organizationId: string): Promise<string | undefined> {
  readBusinessZones([organizationId])
  return state().seen.get(organizationId)?.zone
}

/** Sets the zone for organizations that name none. Anything but a valid zone unsets it. */
export function setPageZone(zone: string | undefined): void {
  state().pageZone = isValidZone(zone) ? zone : undefined
}

export const pageZone = () => state().pageZone
