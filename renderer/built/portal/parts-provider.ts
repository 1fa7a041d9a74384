import type { Db } from '@quendal/data'
import type { PartsProvider } from '../site-data/site-page-parts'
import { readAppointments } from './appointments/read-appointments'
import { portalHomeReader, readPortalHome } from './reads/portal-home'

export interface ClientPartsOptions {
  readonly userId: string | null
  /** The organization's time zone. */
  readonly zone: string | null
  /** The address where a client books an appointment. */
  readonly book: string | null
}

/** The parts of a page that tell a client of their own things with the organization. */
export const clientParts = (
  db: Db,
  { userId, zone, book }: ClientPartsOptions,
): Pick<PartsProvider, 'appointments' | 'portalHome'> => ({
  appointments: (organizationId) => readAppointments(db, organizationId, zone, book),
  portalHome: (organizationId) => readPortalHome(portalHomeReader(db), organizationId, userId),
})
