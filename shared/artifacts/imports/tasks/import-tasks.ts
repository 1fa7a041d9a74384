import { createTask, type TaskHost } from '@quendal/data/tasks'
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { Patience } from '@quendal/records-ui/import-runs/answer-or-stop'
import { ask, ServiceSilent } from '../ask'
import type { BegunImport } from './begun-import'
import { ImportRefusal, placeOf } from './project-place'
import { countTasks, isWanted, type LeftOut, type TaskTreeItem } from './task-tree'

export interface TasksToImport {
  readonly host: TaskHost
  readonly items: readonly TaskTreeItem[]
  readonly leftOut: LeftOut
  isDone(item: TaskTreeItem): boolean
  readonly begun: BegunImport
  readonly patience: Patience
  /** Aborted when another person signs in. */
  readonly person: AbortSignal
  onCreated(count: number): void
}

export interface ImportOutcome {
  readonly created: number
  readonly missed: number
  /** The first error, in words. */
  readonly error?: string
  readonly organizationRefused: boolean
}

/** Makes the tasks one after the other, each before those under it. It throws only when the person has changed. */
export async function importTasks(wanted: TasksToImport): Promise<ImportOutcome> {
  const { host, items, leftOut, isDone, begun, patience, person, onCreated } = wanted
  const total = countTasks(items, leftOut, begun.tasks)
  let created = 0
  let error: string | undefined
  let organizationRefused = false

  async function create(item: TaskTreeItem, parent: string | undefined): Promise<string | undefined> {
    const { projectId: project_id, organizationId: organization_id } = begun.place ?? {}
    const place = parent === undefined ? { status: isDone(item) ? 'completed' : 'inbox' } : { parent_task_id: parent }
    const task = { title: item.title.trim(), ...place, project_id, organization_id }
    const creation = createTask(begun.hostFor(item.id, host, person), task).then((answer) => {
      const id = textFieldOf(answer.task, 'id')
      // Noted even when the person has given up waiting, so that the next import doesn't make the task twice.
      if (id) begun.tasks.set(item.id, id)
      return { ...answer, id }
    })
    const answer = await ask(creation, patience)
    person.throwIfAborted()
    if (answer.id) {
      created += 1
      onCreated(created)
      return answer.id
    }
    error ??= answer.error || 'The task was not saved.'
    organizationRefused ||= answer.organizationRefused
    return undefined
  }

  async function createAll(level: readonly TaskTreeItem[], parent?: string): Promise<void> {
    for (const item of level) {
      person.throwIfAborted()
      if (item.type === 'section') await createAll(item.children ?? [], parent)
      else if (isWanted(item, leftOut)) {
        const task = begun.tasks.get(item.id) ?? (await create(item, parent))
        if (task !== undefined) await createAll(item.children ?? [], task)
      }
    }
  }

  try {
    const project = begun.hostFor('', host, person)
    begun.place ??= await ask(placeOf(project, begun.target), patience)
    await createAll(items)
  } catch (failure) {
    person.throwIfAborted()
    if (!(failure instanceof ImportRefusal || failure instanceof ServiceSilent)) throw failure
    error ??= failure.message
    organizationRefused ||= failure instanceof ImportRefusal && failure.isOfOrganization
  }
  return { created, missed: total - created, organizationRefused, ...(error !== undefined && { error }) }
}
