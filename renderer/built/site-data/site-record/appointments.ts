/*
 * Turns a person's appointments into rows ready to show. Statuses are matched to the known ones,
 * which decide whether a row appears and what label it bears; the rest are then split around
 * `now`, sorted, and given dates in the company's zone.
 */
import { capitalize } from '@quendal/kit/capitalize'
import { parseInstant } from '@quendal/kit/format-time'
import { ownValue } from '@quendal/kit/own-value'
import { normalizeLabel } from '../../site-model/texts'
import { BOOKING_STATUSES, type BookingStatus } from '../../site-model/words'
import type { ClientAppointment } from '../site-page-parts'
import { dateTimeInZone } from './dates'

const inWords = (status: string) => status.replaceAll('_', ' ')

/** Companies write a status by its key or as they call it: "cancelled", "Canceled". */
const bookingStatus = (status: string): BookingStatus | undefined =>
  ownValue(BOOKING_STATUSES, status) ??
  Object.values(BOOKING_STATUSES).find(({ label }) => normalizeLabel(label) === normalizeLabel(inWords(status)))

/**
 * A time that can't be read counts as 0, the start of 1970, so it sorts among the past ones.
 */
const timeOf = ({ at }: ClientAppointment) => parseInstant(at)?.getTime() ?? 0

/** What is to come first, the next one on top; then what was, the latest on top. */
export function appointmentList(
  appointments: readonly ClientAppointment[],
  hrefOf: (id: string) => string | null,
  zone: string | null,
  now = new Date(),
) {
  const isToCome = (appointment: ClientAppointment) => timeOf(appointment) >= now.getTime()
  // Only a known status can hide a row. An unknown one stays and is shown in its own words:
  // `no_answer` has its underscore replaced and is capitalized.
  const shown = appointments.filter(({ status }) => bookingStatus(status)?.shown !== false)
  const [toCome, past] = [shown.filter(isToCome), shown.filter((appointment) => !isToCome(appointment))]
  toCome.sort((one, other) => timeOf(one) - timeOf(other))
  past.sort((one, other) => timeOf(other) - timeOf(one))
  return [...toCome, ...past].map((appointment) => ({
    title: appointment.title,
    date: dateTimeInZone(appointment.at, zone, now),
    status: bookingStatus(appointment.status)?.label ?? capitalize(inWords(appointment.status)),
    toCome: isToCome(appointment),
    href: hrefOf(appointment.id),
  }))
}
