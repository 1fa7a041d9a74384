import { isOrganizationRequiredError } from '@quendal/auth/organization/refusals'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { AnyRow } from '../rest/client'
import { isUnanswered, LOST_WRITE_SENTENCE } from '../wire/lost-write'
import { newOpId } from './actions'
import { actionRunnerOf, projectOrganizationOf, type TaskHost, taskOrganizationOf, unreachableLineOf } from './host'

const NOT_SAVED = 'The task was not saved.'

const SOURCE_FIELDS = ['source_type', 'source_id', 'source_url', 'source_label', 'source_list_id', 'dedupe_key']
const NEVER_COLUMNS = ['organization_id', 'created_by', 'origin', ...SOURCE_FIELDS]

/** The columns of a task, such as `title`, together with where the task came from. */
export interface NewTask extends AnyRow {
  readonly organization_id?: string | null
  readonly project_id?: string | null
  /** "user", or none, is an ordinary task. */
  readonly origin?: string | null
  readonly metadata?: AnyRow | null
}

export interface TaskCreation {
  readonly task: AnyRow | null
  readonly error: string | null
  /** It failed because no organization could be chosen. */
  readonly organizationRefused: boolean
  readonly runId?: string
  /** False when the source had made this task before. */
  readonly created?: boolean
}

/** Where a task came from; null for one that a person simply made. */
export function provenanceOf(task: NewTask): AnyRow | null {
  const { origin } = task
  const sources = SOURCE_FIELDS.filter((name) => (task[name] ?? '') !== '').map((name) => [name, task[name]])
  if (sources.length === 0 && (!origin || origin === 'user')) return null
  return { ...(origin && { origin }), ...Object.fromEntries(sources) }
}

function actionOf({ metadata, ...task }: NewTask): readonly [action: string, args: AnyRow] {
  const hasMetadata = Object.keys(metadata ?? {}).length > 0
  const columns = Object.fromEntries(Object.entries(task).filter(([name]) => !NEVER_COLUMNS.includes(name)))
  const args = withoutUndefined({ ...columns, ...(hasMetadata && { metadata }) })
  const provenance = provenanceOf(task) ?? (hasMetadata ? {} : null)
  return provenance ? ['task.create_from', { ...args, provenance }] : ['task.create', args]
}

const notCreated = (error: string | null | undefined, organizationRefused = false): TaskCreation => ({
  task: null,
  error: error || NOT_SAVED,
  organizationRefused,
})

/** Runs the action once and never throws. A caller that tries again makes a new creation. */
export async function createTask(host: TaskHost, task: NewTask): Promise<TaskCreation> {
  let isSent = false
  try {
    await host.person()
    const own = task.organization_id || (await projectOrganizationOf(host, task.project_id))
    const organizationId = await taskOrganizationOf(host, own)
    const runner = await actionRunnerOf(host)
    const [action, args] = actionOf(task)
    isSent = true
    const { row, error, runId, detail } = await runner.run(action, organizationId, args, newOpId())
    if (!row) {
      console.error('Error creating task:', error)
      return notCreated(error)
    }
    const created = detail?.created
    return {
      task: row,
      error: null,
      organizationRefused: false,
      ...(runId && { runId }),
      ...(typeof created === 'boolean' && { created }),
    }
  } catch (failure) {
    if (isOrganizationRequiredError(failure)) return notCreated(textFieldOf(failure, 'message'), true)
    console.error('Exception creating task:', failure)
    return notCreated(isSent && isUnanswered(failure) ? LOST_WRITE_SENTENCE : unreachableLineOf(failure))
  }
}
