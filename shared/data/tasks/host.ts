import { textFieldOf } from '@quendal/kit/unknown-value'
import { answered } from '../connection/answered'
import type { Db } from '../connection/db'
import type { SaveOrganization } from '../connection/save-organization'
import { organizationOfWrite, read } from '../doors/facade'
import type { AnyRow } from '../rest/client'
import { projects } from '../tables/projects.generated'

export interface ActionOutcome {
  /** The saved row. Without it, nothing was saved. */
  readonly row?: AnyRow | null
  /** A sentence that says why nothing was saved. */
  readonly error?: string | null
  readonly code?: string
  readonly runId?: string
  readonly detail?: AnyRow
}

export interface ActionRunner {
  run(action: string, organizationId: string, args: AnyRow, operationId: string): Promise<ActionOutcome>
}

/** What the application gives a feature that works with tasks. */
export interface TaskHost {
  readonly db: Db
  readonly organization?: SaveOrganization
  /** The signed-in person's id. Throws when there is none. */
  person(): string | Promise<string>
  changes?(): ActionRunner | null | undefined | Promise<ActionRunner | null | undefined>
}

export const ACTIONS_UNREACHABLE =
  "The change could not reach the server's actions, so nothing was saved. Try again in a moment."

export function unreachableLineOf(error: unknown): string | null {
  return textFieldOf(error, 'message') === ACTIONS_UNREACHABLE ? ACTIONS_UNREACHABLE : null
}

export async function actionRunnerOf(host: TaskHost): Promise<ActionRunner> {
  try {
    const runner = await host.changes?.()
    if (runner) return runner
  } catch (cause) {
    throw new Error(ACTIONS_UNREACHABLE, { cause })
  }
  throw new Error(ACTIONS_UNREACHABLE)
}

/** Where a task write goes: the record's own organization, else the one the host names, else the active one. */
export function taskOrganizationOf(host: TaskHost, own?: string | null, door = 'tasks'): Promise<string> {
  return organizationOfWrite(host.db, host.organization, own, door)
}

export async function projectOrganizationOf(
  host: TaskHost,
  projectId: string | null | undefined,
): Promise<string | null> {
  if (!projectId) return null
  const { data, error } = await answered(() =>
    read(host.db, projects, projectId, { columns: ['organization_id'], includeArchived: true }),
  )
  if (error) throw new Error(`project ${projectId} organization read failed: ${error.message}`, { cause: error })
  return data?.organization_id ?? null
}
