import { STORE_DOOR_NAMES } from '@quendal/data/tables/door-list.generated'
import type { RecordsError } from '@quendal/data/types'

const PLANS: Record<string, readonly string[]> = {
  'planned with bookings and approvals': ['booking_declare', 'work_approval_request'],
  'planned with automations': ['button_press_answered', 'entity_row_seed', 'copy_table_extras'],
  'planned with templates and built-in context': [
    'context_system_items',
    'context_templates',
    'table_templates',
    'scope_table_provision',
  ],
}

/** When the store will get a door that it does not have yet, as far as that is planned. */
export const planNoteOf = (door: string) => Object.entries(PLANS).find(([, doors]) => doors.includes(door))?.[0]

/** A host may know of doors that its store has beyond the generated list. */
export const isDoorReady = ({ knownDoors }: { readonly knownDoors?: readonly string[] }, door: string) =>
  STORE_DOOR_NAMES.includes(door) || knownDoors?.includes(door) === true

export function absentDoorError(door: string, planNote?: string): RecordsError {
  return {
    code: 'door_absent',
    message: `The record store has no door \`custom.${door}\` yet, so this call was not made. Nothing was read and nothing was written.`,
    hint: planNote
      ? `That door is ${planNote}. Until it lands, this call refuses rather than guessing: an empty answer here would read like "there is nothing", which is a different sentence.`
      : 'No lane in the build book claims this door. Either the name is wrong, or the door was removed from the store and this package has not been regenerated — run `npm run generate doors`.',
  }
}
