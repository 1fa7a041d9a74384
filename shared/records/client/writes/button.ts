/*
 * Presses a button on a record and tells the rest of the program which records changed. The press
 * goes to one of two doors, depending on whether there are answers, and the `do` of the result
 * decides what follows. A row for a built-in table still has to be created by a second call, and
 * that path returns without an announcement. On the other paths the changed ids are collected and
 * announced once the press has succeeded.
 */
import { mapData, success } from '@quendal/data/results'
import { distinctIds, recordOf, recordsOf, type Stored } from '@quendal/data/stored-values'
import type { RecordsResult } from '@quendal/data/types'
import { fieldOf } from '@quendal/kit/unknown-value'
import { announceRecordChanged } from '../../signals'
import type { ClientCore } from '../core'
import { hasMembers } from '../reads/prepare-filter'
import type { OfRecord } from '../reads/record'

const WHERE = 'buttonPress'

interface ButtonPress extends OfRecord {
  readonly field_id: string
  /** What the person has answered to the button's questions. */
  readonly answers?: Stored
}

/**
 * Tries the door that takes answers only when there are some. It falls back to the plain door only
 * if the first is absent; any other failure is returned, so a refused press is not attempted a
 * second time.
 */
async function press(core: ClientCore, { record_id, field_id, answers }: ButtonPress) {
  const args = { p_record_id: record_id, p_field_id: field_id }
  if (hasMembers(answers)) {
    const answered = await core.askLoose('button_press_answered', { ...args, p_answers: answers }, WHERE)
    if (answered.ok || answered.error.code !== 'door_absent') return answered
  }
  return core.ask('button_press', args, WHERE)
}

/**
 * An action lists the records it touched, an automation counts as a change to the pressed record,
 * and an added row is itself the change. Anything else the button did announces nothing.
 */
function recordsChangedBy(done: Stored, pressedId: string): unknown[] {
  if (done.do === 'run_action') return recordsOf(fieldOf(done.result, 'records')).map(({ record_id }) => record_id)
  if (done.do === 'run_automation') return [pressedId]
  return done.do === 'add_row' ? [done.record_id] : []
}

/** The result's `do` says what the button has done. */
export async function buttonPress(core: ClientCore, input: ButtonPress): Promise<RecordsResult<Stored>> {
  const pressed = core.recordOf(await press(core, input), WHERE)
  if (!pressed.ok) return pressed
  // `add` is only the material for the row still to be made, so it is kept out of the result that
  // the seeding path returns.
  const { add, ...done } = pressed.data
  if (done.do === 'add_row' && done.token && add && !done.record_id) {
    // Rows of built-in tables are not written through this store.
    const { columns = {}, custom = {} } = recordOf(add)
    const seeded = await core.ask(
      'entity_row_seed',
      { p_token: done.token, p_columns: columns, p_custom: custom },
      WHERE,
    )
    return mapData(seeded, (row) => ({ ...done, record_id: fieldOf(row, 'id') }))
  }
  // Goes by distinct id, so an action that lists one record twice announces it once.
  for (const id of distinctIds(recordsChangedBy(done, input.record_id))) announceRecordChanged(id)
  return success(pressed.data)
}
