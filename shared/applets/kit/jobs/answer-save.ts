import type { DataPort, DataPortRow } from '@quendal/data/entity'
import { createStore } from '@quendal/kit/listeners'
import { findColumn } from '@quendal/records/data-port/columns'
import {
  type AppletError,
  type AppletResult,
  appletRefusal,
  type IntoTarget,
  type JobRunAnswer,
  toAppletError,
} from '../../contract'
import { answerValueOf, saveAnswerIntoRow } from '../../jobs/answer-into-row'

/** How far the saving of an answer into its row has come. */
export interface SaveState extends Pick<IntoTarget, 'source' | 'id' | 'field'> {
  readonly status: 'saving' | 'saved' | 'error'
  readonly error: AppletError | null
  /** Saves the same answer once more. Absent where it would be refused again. */
  readonly retry?: () => Promise<AppletResult>
}

/** After these refusals it doesn't help to try again later. */
const FINAL_CODES = ['changed_since', 'nothing_to_save', 'not_found', 'invalid_argument']

const NO_ANSWER = appletRefusal('nothing_to_save', 'The run finished with no answer, so nothing was saved.')

type Answer = Pick<JobRunAnswer, 'text' | 'envelope'>

export interface Written {
  readonly value: unknown
  /** Null where the value stood there already. */
  readonly row: DataPortRow | null
}

async function saved(data: DataPort, into: IntoTarget, answer: Answer): Promise<AppletResult<Written>> {
  const value = answerValueOf(answer, into.value)
  // An empty answer would clear the field.
  if (value === undefined || value === null || value === '') return NO_ANSWER
  const columns = await data.columns(into.source)
  const label = columns.ok ? findColumn(columns.data, into.field)?.label : undefined
  const result = await saveAnswerIntoRow(data, into, value, label)
  return result.ok ? { ok: true, data: { value, row: result.data } } : result
}

export class AnswerSave {
  readonly state = createStore<SaveState | null>(null, '[applets] a listener of a saved answer threw')

  constructor(
    readonly data: DataPort,
    /** Where the answer goes. `before` is updated when another run of this page writes into the same field. */
    public into: IntoTarget,
    /** Told after each try, with what was written. */
    readonly onTried: (state: SaveState, written: Written | undefined) => void,
  ) {}

  async save(answer: Answer): Promise<AppletResult> {
    const { source, id, field } = this.into
    this.state.set({ source, id, field, status: 'saving', error: null })
    const result = await saved(this.data, this.into, answer).catch(
      (thrown): AppletResult<Written> => ({ ok: false, error: toAppletError(thrown) }),
    )
    const error = result.ok ? null : result.error
    const canRetry = error && !FINAL_CODES.includes(error.code)
    const state: SaveState = {
      ...{ source, id, field, error, status: error ? 'error' : 'saved' },
      ...(canRetry && { retry: () => this.save(answer) }),
    }
    this.state.set(state)
    this.onTried(state, result.ok ? result.data : undefined)
    return result
  }
}
