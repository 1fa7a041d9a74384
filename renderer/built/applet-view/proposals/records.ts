// The records that an answer proposes to change.
import { type Db, projects, read } from '@quendal/data'
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { TaskChangesPort } from '../../applets/actions/task-changes'

const TABLES = { task: projects.tasks, project: projects.projects } as const

type ProposedNoun = keyof typeof TABLES

export const isProposedNoun = (noun: string): noun is ProposedNoun => Object.hasOwn(TABLES, noun)

/** Null when it is gone, or the person may not see it. */
export const readProposed = (db: Db, noun: ProposedNoun, id: string) =>
  noun === 'task' ? read(db, TABLES.task, id) : read(db, TABLES.project, id)

export const nameOfProposed = (values: unknown): string => textFieldOf(values, 'title') || textFieldOf(values, 'name')

/** The organization of the task or project that a change is about. A new one may name the project that it goes into. */
export const recordOrganizationIn =
  (db: Db): TaskChangesPort['recordOrganization'] =>
  async ({ taskId, projectId }) => {
    const record =
      (taskId && (await readProposed(db, 'task', taskId))) ||
      (projectId && (await readProposed(db, 'project', projectId)))
    return record ? record.organization_id : null
  }
