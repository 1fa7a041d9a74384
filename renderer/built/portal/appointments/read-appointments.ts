/*
 * Collects a person's appointments with one organization from the portals that show them.
 * readAppointments picks those portals, reads all their tables at the same time through one shared
 * reader, and merges the results by row id. For each table, appointmentsIn turns rows into
 * appointments, or gives none when its fields do not look like appointments. A table whose read
 * throws is logged and counts as empty, so the others still appear. A null result means that no
 * portal here shows appointments, while an empty list means that none were found.
 */
import type { Db } from '@quendal/data'
import { textOr } from '@quendal/data/stored-values'
import { messageOf } from '@quendal/kit/message-of'
import { ownValue } from '@quendal/kit/own-value'
import type { ClientAppointment, SiteAppointments } from '../../site-data/site-page-parts'
import { BOOKING_STATUSES } from '../../site-model/words'
import { answeringCall } from '../reads/door-refusal'
import { type PortalMembership, type PortalTable, pickPortals } from '../reads/membership'
import { readPortalMeOnce } from '../reads/portal-doors'
import { type PortalTableReader, portalTableReader } from '../reads/portal-table'
import { loadTableFormats } from '../reads/table-formats'
import { appointmentFields } from '../record-words/appointment-tables'
import { searchText } from '../record-words/search'
import { valueText } from '../record-words/value-text'

/**
 * Ignores case and treats a run of spaces, underscores and hyphens as one space, so "No-show" and
 * "no_show" both become "no show".
 */
const plain = (word: string) => word.toLowerCase().replace(/[\s_-]+/g, ' ')

/** Tables hold a status by its key or by its words, such as "No-show". One of their own stays as it is. */
function statusOf(value: unknown): string {
  const word = searchText(value).trim()
  const isSame = (name: string) => plain(name) === plain(word)
  // A match on the key or on the label gives the key; a word that matches neither goes back
  // trimmed.
  const known = Object.entries(BOOKING_STATUSES).find(([key, { label }]) => isSame(key) || isSame(label))
  return known?.[0] ?? word
}

async function appointmentsIn(
  reader: PortalTableReader,
  portal: PortalMembership,
  table: PortalTable,
): Promise<ClientAppointment[]> {
  const [fields, rows] = await Promise.all([reader.shown(portal, table), reader.hers(portal, table)])
  const found = appointmentFields(fields)
  if (!found) return []
  const { begins, service, status } = found
  return rows.flatMap(({ id, document }) => {
    // A row without a start becomes an empty text here and is left out below, while a missing
    // service only falls back to the table's name.
    const at = textOr(ownValue(document, begins.key), '')
    const title = valueText(ownValue(document, service.key), service) || table.name
    return at ? [{ id, title, at, status: statusOf(ownValue(document, status.key)) }] : []
  })
}

/**
 * The person's appointments with the organization, from the tables that look like appointments in the portals that
 * show them. `book` is where they book another one.
 */
export async function readAppointments(
  db: Db,
  organizationId: string,
  zone: string | null,
  book: string | null,
): Promise<SiteAppointments | null> {
  const portals = pickPortals((await readPortalMeOnce(db)).portals, organizationId).filter((one) => one.appointments)
  if (portals.length === 0) return null
  const reader = portalTableReader(db, () => zone, answeringCall, await loadTableFormats())
  const reads = await Promise.all(
    portals.flatMap((portal) =>
      portal.tables.map(async (table) => {
        // Caught for each table, because Promise.all would reject as a whole at the first failure.
        try {
          return (await appointmentsIn(reader, portal, table)).map((appointment) => ({
            appointment,
            slug: portal.slug,
          }))
        } catch (failure) {
          console.error(`[appointments] ${table.name} could not be read`, messageOf(failure))
          return []
        }
      }),
    ),
  )
  // Two portals may show the same one.
  const found = new Map(reads.flat().map((read) => [read.appointment.id, read]))
  // A Map keeps the later entry of a repeated id, at the place of the first. The list and the
  // slugs both come from it, so each appointment goes with the portal from which it was kept.
  return {
    appointments: [...found.values()].map(({ appointment }) => appointment),
    slugs: Object.fromEntries([...found].map(([id, { slug }]) => [id, slug])),
    book,
  }
}
