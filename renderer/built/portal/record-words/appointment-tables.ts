import type { ShownField } from './shown-field'
import { dateKindOf } from './value-text'

const BEGINS = /start|begin|when|slot|appointment|schedul|visit|booked/i
const IS_ANOTHER_TIME = /end|finish|creat|updat|due|birth|dob|clos|paid|expir|last|next|follow/i
const SERVICE = /service/i
const WHO_SERVES = /provider|staff/i
const STATUS = /(?:^|[\s_-])(?:status|state)(?:$|[\s_-])/i

const wordsOf = ({ key, label }: ShownField) => `${key} ${label}`

function isBeginning(field: ShownField): boolean {
  const words = wordsOf(field)
  const isMoment = dateKindOf(field) === 'datetime' || field.format?.id === 'datetime'
  return isMoment && BEGINS.test(words) && !IS_ANOTHER_TIME.test(words)
}

interface AppointmentFields {
  readonly begins: ShownField
  readonly service: ShownField
  readonly status: ShownField
}

/** The fields that make an appointment; null when one of them is missing. */
export function appointmentFields(fields: readonly ShownField[]): AppointmentFields | null {
  const begins = fields.find(isBeginning)
  const service = fields.find((field) => SERVICE.test(wordsOf(field)) && !WHO_SERVES.test(field.key))
  const status = fields.find((field) => STATUS.test(wordsOf(field)))
  return begins && service && status ? { begins, service, status } : null
}

/** Whether rows with these fields have a beginning, a service and a status, as appointments do. */
const looksLikeAppointments = (fields: readonly ShownField[]): boolean => appointmentFields(fields) !== null

interface TableFields {
  readonly tableId: string
  readonly fields: readonly ShownField[]
}

/** The tables that a portal leaves out of its lists, since it shows their rows as appointments. */
export const appointmentTables = (showsAppointments: boolean, tables: readonly TableFields[]): string[] =>
  showsAppointments ? tables.filter(({ fields }) => looksLikeAppointments(fields)).map(({ tableId }) => tableId) : []
