import { isUuid } from '@quendal/kit/format'
import { isValidZone } from '@quendal/kit/format-time/wall-time'
import { globalSlot } from '@quendal/kit/global-slot'
import { summarizeError } from '@quendal/kit/net-errors'
import { ageOf } from '@quendal/kit/time-since'

/** Reads the time zone in which an organization's days begin and end. */
export type BusinessZoneReader = (organizationId: string) => Promise<string | null | undefined>

interface ZoneRead {
  /** Never rejects: after a failed read there is no zone. */
  readonly zone: Promise<string | undefined>
  failedAt?: number
}

const BUSINESS_ZONE_RETRY_MS = 30_000

/** The zones that one records client has read. Another client may not reach the same organizations. */
export class BusinessZones {
  readonly #reader: BusinessZoneReader
  readonly #reads = new Map<string, ZoneRead>()

  constructor(reader: BusinessZoneReader) {
    this.#reader = reader
  }

  /** An organization's zone. Nothing when it has none or it cannot be read. */
  async zoneOf(organizationId: string): Promise<string | undefined> {
    return isUuid(organizationId) ? this.read(organizationId).zone : undefined
  }

  /** Each zone is read once. A failed read is made again only after a pause. */
  read(organizationId: string): ZoneRead {
    const known = this.#reads.get(organizationId)
    const isDue = !known || (known.failedAt !== undefined && ageOf(known.failedAt) >= BUSINESS_ZONE_RETRY_MS)
    const read = isDue ? this.#start(organizationId) : known
    this.#reads.set(organizationId, read)
    return read
  }

  forget(): void {
    this.#reads.clear()
  }

  #start(organizationId: string): ZoneRead {
    const ask = async () => (await this.#reader(organizationId)) || undefined
    const read: ZoneRead = {
      zone: ask().catch((failure) => {
        console.error('[@quendal/records] business zone not read:', summarizeError(failure))
        read.failedAt = Date.now()
        return undefined
      }),
    }
    return read
  }
}

interface PageZones {
  pageZone?: string
  /** Those of every client of the page, the newest last. */
  readonly ofClients: Set<WeakRef<BusinessZones>>
  /** The organizations that were asked about while the page had no client. */
  readonly awaited: Set<string>
}

const state = () =>
  globalSlot<PageZones>('quendal.records.business-zones', () => ({ ofClients: new Set(), awaited: new Set() }))

/** Lets the whole page use a client's zones, for what is drawn without a client at hand. */
export function shareBusinessZones(zones: BusinessZones): void {
  const { ofClients, awaited } = state()
  ofClients.add(new WeakRef(zones))
  for (const organizationId of awaited) zones.read(organizationId)
  awaited.clear()
}

/** An organization's zone, from the first client of the page that can read it. */
export async function businessZoneOf(organizationId: string): Promise<string | undefined> {
  const { ofClients, awaited } = state()
  if (!isUuid(organizationId)) return undefined
  if (ofClients.size === 0) awaited.add(organizationId)
  for (const reference of [...ofClients].reverse()) {
    const read = reference.deref()?.read(organizationId)
    if (!read) ofClients.delete(reference)
    const zone = await read?.zone
    if (read && read.failedAt === undefined) return zone
  }
  return undefined
}

/** Starts the reads that are still needed. */
export function readBusinessZones(organizationIds: Iterable<string | null | undefined>): void {
  for (const id of organizationIds) if (id) void businessZoneOf(id)
}

/** Sets the zone for organizations that name none. Anything but a valid zone unsets it. */
export function setPageZone(zone: string | undefined): void {
  state().pageZone = isValidZone(zone) ? zone : undefined
}

export const pageZone = () => state().pageZone
