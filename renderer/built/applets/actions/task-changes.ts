import type { ActionRunner } from '@quendal/data/tasks'
import type { EntityActionHandler } from './catalogue-runner'

/** The record whose organization a task action runs in. */
export interface TaskChangeScope {
  readonly taskId: string | null
  readonly projectId: string | null
  readonly child?: { readonly table: string; readonly id: string }
}

export interface TaskChangesPort {
  recordOrganization(scope: TaskChangeScope): Promise<string | null | undefined>
  organization(): Promise<string>
  changes(): ActionRunner | Promise<ActionRunner>
}

/** Handles nothing yet, so the server runs these actions too. */
export const taskChangesHandler = (_port: TaskChangesPort): EntityActionHandler => ({
  entity: 'task',
  handles: [],
  run: async () => ({ status: 'refused', message: '', receipts: [] }),
})
