// Changes to tasks and projects run through the page's own runner, which knows whose each record is.
import { type ActionRunner, isTaskAction, TASK_ACTIONS } from '@quendal/data/tasks'
import { globalSlot } from '@quendal/kit/global-slot'
import { messageOf } from '@quendal/kit/message-of'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { ActionRunResult } from '../host/ports'
import type { EntityActionHandler } from './catalogue-runner'

/** The record whose organization a task action runs in. */
interface TaskChangeScope {
  /**
   * In the scope of a new task both ids may be set: its parent task and its project. Both are null
   * when the input names no record, and the organization then comes from elsewhere.
   */
  readonly taskId: string | null
  readonly projectId: string | null
  /** A row that lives under a task or a project. */
  readonly child?: { readonly table: string; readonly id: string }
}

export interface TaskChangesPort {
  /**
   * Null, undefined or an empty string sends the handler on to its next source.
   */
  recordOrganization(scope: TaskChangeScope): Promise<string | null | undefined>
  organization(): Promise<string>
  changes(): ActionRunner | Promise<ActionRunner>
}

/**
 * An `id` given to these is not taken for an existing project. They skip the project branch, so
 * `project.create` with id 1 yields two nulls.
 */
const MAKES_PROJECT = ['project.create', 'project.create_tree']
const MAKES_TASK = ['task.create', 'task.create_from']
const ROWS_OF_PROJECT = ['project_milestone', 'project_section', 'project_update']

export function taskChangeScope(action: string, input: unknown): TaskChangeScope {
  // Empty text becomes null, so that the `??` below can fall through to `id`.
  const of = (name: string) => textFieldOf(input, name) || null
  const id = of('id')
  const task = (taskId: string | null): TaskChangeScope => ({ taskId, projectId: null })
  const project = (projectId: string | null): TaskChangeScope => ({ taskId: null, projectId })
  // `project.add_section` gives `project`, but `project_section.delete` gives `project_section`
  // and is handled further down.
  const [family = ''] = action.split('.', 1)

  if (action === 'record.restore') return of('noun') === 'project' ? project(id) : task(id)
  if (family === 'project' && !MAKES_PROJECT.includes(action)) return project(of('project_id') ?? id)
  // Must come before the general `task` branch, which would read the new task's `id` as that of an
  // existing one.
  if (MAKES_TASK.includes(action)) return { taskId: of('parent_task_id'), projectId: of('project_id') }
  if (family === 'task') return task(of('task_id') ?? id)
  if (ROWS_OF_PROJECT.includes(family)) {
    // The project is enough if it is named. Only without it does the row itself have to lead to
    // its organization, as a `child`.
    const scope = project(of('project_id'))
    // A project's updates are found by their project alone.
    const isChild = scope.projectId === null && id !== null && family !== 'project_update'
    return isChild ? { ...scope, child: { table: family, id } } : scope
  }
  const scope = task(of('task_id'))
  const isChild = scope.taskId === null && id !== null && family === 'task_checklist_item'
  return isChild ? { ...scope, child: { table: family, id } } : scope
}

const keysMade = () => globalSlot('quendal.applets.task-change-keys', () => ({ count: 0 }))

/** Two changes may begin in one millisecond. */
function newKey(): string {
  const made = keysMade()
  made.count += 1
  // The count tells keys of the same millisecond apart: the first two end in `-1` and `-2`.
  return `applet-task-${Date.now().toString(36)}-${made.count}`
}

const refused = (message: string, code?: string): ActionRunResult => ({
  status: 'refused',
  message,
  receipts: [],
  ...(code && { code }),
})

export const taskChangesHandler = (port: TaskChangesPort): EntityActionHandler => ({
  entity: 'task',
  handles: TASK_ACTIONS,
  async run({ name, idempotencyKey }, input) {
    if (!isTaskAction(name)) return refused(`There is no task action called "${name}".`)
    let organizationId: string
    try {
      // The record's own organization goes first, then the one the input names, then the page's.
      // If a lookup fails the change is refused before a runner is asked for, so nothing is
      // written under a guessed organization.
      const own = await port.recordOrganization(taskChangeScope(name, input))
      organizationId = own || textFieldOf(input, 'organization_id') || (await port.organization())
    } catch (failure) {
      return refused(messageOf(failure))
    }
    const runner = await port.changes()
    const values = isRecord(input) ? input : {}
    // Errors that the runner returns become refusals, but one that it throws goes on to the
    // caller, since this is outside the `try`.
    const { row, detail, error, code } = await runner.run(name, organizationId, values, idempotencyKey ?? newKey())
    if (error) return refused(error, code)
    const output = row ?? detail
    return { status: 'applied', message: '', receipts: [], ...(output && { output }) }
  },
})
